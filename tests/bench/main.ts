/*
 * Runs the benchmarks one after another, each once the promise of the one before has resolved. A
 * rejection skips all that follow, while a missed figure only sets the exit code.
 */
import { benchFrames } from './frames';
import { benchInsights } from './insights';
import { benchMilestones } from './milestones';
import { benchPasses } from './passes';
import { benchPlan } from './plan';
import { benchScan } from './scan';
import { benchService } from './service';
import { benchShelfList } from './shelf-list';
import { benchStart } from './start';
import { benchStore } from './store';
import { benchSync } from './sync';

void benchStore()
  .then(benchMilestones)
  .then(benchInsights)
  .then(benchSync)
  .then(benchPasses)
  .then(benchService)
  .then(benchShelfList)
  .then(benchPlan)
  .then(benchStart)
  .then(benchScan)
  .then(benchFrames);
