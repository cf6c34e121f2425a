import { benchShelfList } from './shelf-list';
import { benchStore } from './store';
import { benchSync } from './sync';

void benchStore().then(benchSync).then(benchShelfList);
