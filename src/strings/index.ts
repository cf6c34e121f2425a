import { signal } from '@/lib/signal';

import { en } from './en';
import { fillFromTheLeft } from './from-the-left';
import { type Texts } from './texts';
import { zh } from './zh';

export { EN_MONTH } from './format';

// As an interface, it keeps its name in the compiler's messages instead of being spelled out.
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface UiStrings extends Texts<typeof zh> {}

fillFromTheLeft(zh);
fillFromTheLeft(en);

const current = signal('zh');

export const strings = (lang?: string | null): UiStrings => (lang === 'en' ? en : zh);
export const currentStrings = () => strings(current.get());
export const currentUiLang = current.get;
export const setCurrentUiLang = current.set;
export const subscribeUiLang = current.subscribe;
