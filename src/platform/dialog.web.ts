import { type DialogHost, type Question } from './dialog-types';

export type * from './dialog-types';

let takeHost: (host: DialogHost) => void;
const hosted = new Promise<DialogHost>((resolve) => (takeHost = resolve));

/** The browser has no alert with named buttons: the app draws it, and the first host stays. */
export const hostDialogs = (host: DialogHost): void => takeHost(host);

export const ask = async <Answer extends string>(
  question: Question<Answer>,
): Promise<Answer | null> => (await (await hosted)(question)) as Answer | null;
