import sharp from 'sharp';

import { readUpTo } from './read-up-to';

/**
 * A question to the model. It goes out as one message, with the photos as JPEG, and is answered
 * with a record in this schema.
 */
export type Question = {
  /** The name of the schema, which the model's server wants to know. */
  name: string;
  text: string;
  schema: object;
  photos?: Buffer[];
};

/**
 * Who waits for an answer, in the order in which they get theirs: somebody with a photo in hand,
 * somebody who asked about a book, nobody.
 */
const ORDER = ['photo', 'asked', 'nobody'] as const;
export type Waiting = (typeof ORDER)[number];

/**
 * Whether the model may answer if it is asked again soon. The error has a `cause` when its server
 * is overloaded or out of reach.
 */
export const isPassing = ({ cause }: Error): boolean => Boolean(cause);

type Json = Record<string, unknown>;
type Answer = Promise<Json | null>;

/** A language model, which is asked one thing at a time. */
export type Model = {
  name: string;
  /**
   * Null when the answer can't be used; throws when there is none. Once it is this question's turn,
   * `turn` is called with the function that sends it.
   */
  ask: (question: Question, who: Waiting, turn?: (send: () => Answer) => Answer) => Answer;
  /** Whether the model sees pictures. Many can't, so this is tried when the service starts. */
  sees: boolean;
  /** The result of that try, as a line for the log. */
  tried: Promise<string>;
};

/** A small machine takes minutes for a long answer. */
const LONGEST_MS = 180_000;
/** Far more than any model says. */
const MOST_JSON = 5_000_000;
const AGAIN_MS = 60_000;
const LATEST_MS = 3_600_000;
/**
 * With these status codes the server refuses this one question, perhaps because of its subject. It
 * may still answer the next one.
 */
const REFUSED = [400, 413, 422];

const UNREADABLE = `MODEL can't be read. It looks like this:
  http://127.0.0.1:11434/v1?model=NAME
with a key before the host where one is needed: https://:key@models.example/v1?model=NAME`;

function addressIn(setting: string) {
  try {
    const { origin, pathname, searchParams, password, protocol } = new URL(setting);
    const name = searchParams.get('model');
    const key = decodeURIComponent(password);
    // With any other character in the key, each request would fail with an error that
    // shows the key.
    if (/^https?:$/.test(protocol) && name && /^[!-~]*$/.test(key)) {
      const url = `${origin}${pathname.replace(/\/$/, '')}/chat/completions`;
      return { url, name, key };
    }
  } catch {
    // The error is dropped because it may contain the key.
  }
  throw new Error(UNREADABLE);
}

export function checkedModel(setting: string): string {
  addressIn(setting);
  return setting;
}

/**
 * The record in the model's answer. Some models answer in several parts, think aloud first, or put
 * the record between code fences.
 */
function recordIn(content: unknown): Json | null {
  const text = [content].flat().map((part) => (part as Json | null)?.text ?? part);
  const said = text.join('').replace(/^[\s\S]*<\/think>/, '');
  try {
    return JSON.parse(said.slice(said.indexOf('{'), said.lastIndexOf('}') + 1));
  } catch {
    return null;
  }
}

const colourSchema = {
  type: 'object',
  properties: { colour: { type: 'string' } },
  required: ['colour'],
  additionalProperties: false,
};
const colourOf = (thing: string): Question => ({
  name: 'colour',
  text: `What colour is ${thing}? Answer with one English word.`,
  schema: colourSchema,
});
/**
 * Asked when another question got no good answer: a model that can't answer this one, either, is
 * out of reach or out of order.
 */
export const SMALL_QUESTION = colourOf('snow');
const redPicture = () =>
  sharp({ create: { width: 64, height: 64, channels: 3, background: '#f00' } })
    .jpeg()
    .toBuffer();

export function languageModel(setting: string, closing: AbortSignal): Model {
  const { url, name: model, key } = addressIn(setting);

  const send = async ({ name, text, schema, photos = [] }: Question): Answer => {
    // A timer and not `AbortSignal.timeout`: Node.js forgets a signal that only `AbortSignal.any`
    // refers to, and the request would never be ended.
    const late = new AbortController();
    const timer = setTimeout(() => late.abort(new Error('it takes too long')), LONGEST_MS);
    const asked = `${text}\n\nAnswer with JSON alone, in this schema:\n${JSON.stringify(schema)}`;
    const pictures = photos.map((photo) => ({
      type: 'image_url',
      image_url: { url: `data:image/jpeg;base64,${photo.toString('base64')}` },
    }));
    const messages = [{ role: 'user', content: [{ type: 'text', text: asked }, ...pictures] }];
    const format = { type: 'json_schema', json_schema: { name, schema } };
    try {
      // Some servers refuse a request with a schema. So a refused question is sent once more
      // without it; the text contains it as well.
      for (const more of [{ response_format: format }, {}]) {
        const answer = await fetch(url, {
          method: 'POST',
          redirect: 'error',
          headers: {
            'Content-Type': 'application/json',
            ...(key && { Authorization: `Bearer ${key}` }),
          },
          body: JSON.stringify({ model, messages, ...more }),
          signal: AbortSignal.any([late.signal, closing]),
        });
        if (!answer.ok) await answer.body?.cancel();
        if (REFUSED.includes(answer.status)) continue;
        const cause = answer.status === 429 || answer.status >= 500;
        if (!answer.ok) throw new Error(`its server answers ${answer.status}`, { cause });
        const told = JSON.parse(String(await readUpTo(MOST_JSON, answer.body!)));
        const said = (told as { choices?: { message?: Json }[] } | null)?.choices?.[0]?.message;
        if (!said) throw new Error('its server answers something else');
        return recordIn(said.content);
      }
      return null;
    } finally {
      clearTimeout(timer);
    }
  };

  const waiting: { who: Waiting; begin: () => Promise<void> }[] = [];
  let isBusy = false;
  const goOn = async () => {
    if (isBusy) return;
    isBusy = true;
    for (let next = waiting[0]; next; next = waiting[0]) {
      next = ORDER.flatMap((who) => waiting.find((one) => one.who === who) ?? [])[0];
      waiting.splice(waiting.indexOf(next), 1);
      await next.begin();
    }
    isBusy = false;
  };
  const askInTurn: Model['ask'] = (question, who, turn = (ask) => ask()) =>
    new Promise((resolve, reject) => {
      waiting.push({ who, begin: () => turn(() => send(question)).then(resolve, reject) });
      void goOn();
    });

  const tryOut = async (wait = AGAIN_MS): Promise<string> => {
    const tryAgain = (next = wait) => {
      if (!closing.aborted) setTimeout(() => void tryOut(next), wait).unref();
    };
    const photos = [await redPicture()];
    // Shows a red picture and asks for its colour. Models that can't see refuse the picture, or
    // answer as if there were none.
    const look = async () => {
      const seen = await askInTurn({ ...colourOf('the picture'), photos }, 'photo');
      return /red/i.test(String(seen?.colour));
    };
    const seen = await look().catch(() => null);
    // An error doesn't tell whether the model sees pictures. For the time being, it is
    // taken to see them.
    known.sees = seen ?? true;
    try {
      const said = seen || (await askInTurn(SMALL_QUESTION, 'photo'));
      // If the second look fails as well, the model may only be loading or busy, so it is
      // tried again later.
      const again = () => (tryAgain(Math.min(2 * wait, LATEST_MS)), false);
      if (seen === null) known.sees = await look().catch(again);
      if (known.sees) return 'The language model answers, and sees pictures';
      return said
        ? 'The language model answers, but sees no pictures: photos stay unread'
        : 'The language model answers, but not as it is asked to: another one may do better';
    } catch (error) {
      tryAgain();
      const { message, cause } = error as Error;
      // A failed connection is reported by its code alone: its message may contain the server's
      // address, and that a secret.
      const why = (cause as { code?: string } | undefined)?.code ?? message;
      return `The language model doesn't answer: ${why}`;
    }
  };
  const ask: Model['ask'] = async (question, who, turn) => {
    // Photos may have waited while the service was restarted with another model, which
    // can't see them.
    if (question.photos?.length && !known.sees) throw new Error('it sees no pictures');
    return askInTurn(question, who, turn);
  };
  const known: Model = { name: model, ask, sees: false, tried: Promise.resolve('') };
  known.tried = tryOut();
  return known;
}
