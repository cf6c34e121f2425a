import { benchStore } from './store';

void benchStore();
