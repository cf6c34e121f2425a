import { callStore } from '@/ui/dev/store-calls';

import { storeStory } from './store-story';

/** Prints what the store answers in Node, to be compared with its answers in a browser. */
void callStore(storeStory()).then((answers) => console.log(JSON.stringify(answers)));
