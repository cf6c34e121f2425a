import { type DialogHost, type Question } from './dialog-types';

export type * from './dialog-types';

let takeHost: (host: DialogHost) => void;
const hosted = new Promise<DialogHost>((resolve) => (takeHost = resolve));

/**
 * Takes the function that draws the app's alerts, since browsers have none with named buttons. Only
 * the first call has an effect.
 */
export const hostDialogs = (host: DialogHost): void => takeHost(host);

export const ask = async <Answer extends string>(
  question: Question<Answer>,
): Promise<Answer | null> => (await (await hosted)(question)) as Answer | null;
