import { callStore } from '@/ui/dev/store-calls';

import { storeStory } from './store-story';

/** Prints what the store answers here, in Node. */
void callStore(storeStory()).then((answers) => console.log(JSON.stringify(answers)));
