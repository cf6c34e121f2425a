import { signal } from '@/lib/signal';

import { en } from './en';
import { type Texts } from './texts';
import { zh } from './zh';

export { EN_MONTH } from './format';

// An interface, so that the compiler names the table instead of spelling it out.
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface UiStrings extends Texts<typeof zh> {}

const current = signal('zh');

export const strings = (lang?: string | null): UiStrings => (lang === 'en' ? en : zh);
export const currentStrings = () => strings(current.get());
export const currentUiLang = current.get;
export const setCurrentUiLang = current.set;
export const subscribeUiLang = current.subscribe;
