import { benchStore } from './store';
import { benchSync } from './sync';

void benchStore().then(benchSync);
