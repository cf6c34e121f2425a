import { benchFrames } from './frames';
import { benchMilestones } from './milestones';
import { benchPasses } from './passes';
import { benchPlan } from './plan';
import { benchShelfList } from './shelf-list';
import { benchStart } from './start';
import { benchStore } from './store';
import { benchSync } from './sync';

void benchStore()
  .then(benchMilestones)
  .then(benchSync)
  .then(benchPasses)
  .then(benchShelfList)
  .then(benchPlan)
  .then(benchStart)
  .then(benchFrames);
