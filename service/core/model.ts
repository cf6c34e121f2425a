/** What is asked goes out as one message, with its photos as JPEG; the answer is a record in this schema. */
export type Question = {
  /** By this name the model's server knows the schema. */
  name: string;
  text: string;
  schema: object;
  photos?: Buffer[];
};

/** Who waits for an answer: somebody with a photo in hand, somebody who asked about a book, nobody. */
const ORDER = ['photo', 'asked', 'nobody'] as const;
export type Waiting = (typeof ORDER)[number];

type Json = Record<string, unknown>;

/** A language model, which is asked one thing at a time. */
export type Model = {
  /** Null where the answer can't be used; fails when there is none. */
  ask: (question: Question, who: Waiting) => Promise<Json | null>;
  /** Many can't see pictures; that is tried when the service starts. */
  sees: boolean;
};

const LONGEST_MS = 90_000;

const UNREADABLE = `MODEL can't be read. It looks like this:
  http://127.0.0.1:11434/v1?model=NAME
with a key before the host where one is needed: https://:key@models.example/v1?model=NAME`;

function addressIn(setting: string) {
  try {
    const { origin, pathname, searchParams, password, protocol } = new URL(setting);
    const name = searchParams.get('model');
    if (/^https?:$/.test(protocol) && name) {
      const url = `${origin}${pathname.replace(/\/$/, '')}/chat/completions`;
      return { url, name, key: decodeURIComponent(password) };
    }
  } catch {
    // What failed may hold the key.
  }
  throw new Error(UNREADABLE);
}

/** Some think aloud first, or put a fence around what they say. */
function recordIn(text: unknown): Json | null {
  const said = String(text).replace(/^[\s\S]*<\/think>/, '');
  try {
    const told: unknown = JSON.parse(said.slice(said.indexOf('{'), said.lastIndexOf('}') + 1));
    return typeof told === 'object' ? (told as Json) : null;
  } catch {
    return null;
  }
}

export function languageModel(setting: string, closing: AbortSignal): Model {
  const { url, name: model, key } = addressIn(setting);

  const send = async ({ name, text, schema, photos = [] }: Question): Promise<Json | null> => {
    // A signal that only a combined one knows is forgotten, and never comes.
    const late = new AbortController();
    const timer = setTimeout(() => late.abort(), LONGEST_MS);
    const asked = `${text}\n\nAnswer with JSON alone, in this schema:\n${JSON.stringify(schema)}`;
    const pictures = photos.map((photo) => ({
      type: 'image_url',
      image_url: { url: `data:image/jpeg;base64,${photo.toString('base64')}` },
    }));
    try {
      const answer = await fetch(url, {
        method: 'POST',
        redirect: 'error',
        headers: {
          'Content-Type': 'application/json',
          ...(key && { Authorization: `Bearer ${key}` }),
        },
        body: JSON.stringify({
          model,
          messages: [{ role: 'user', content: [{ type: 'text', text: asked }, ...pictures] }],
          response_format: { type: 'json_schema', json_schema: { name, schema } },
        }),
        signal: AbortSignal.any([late.signal, closing]),
      });
      if (!answer.ok) throw new Error(`The model answers ${answer.status}`);
      const { choices } = (await answer.json()) as { choices?: { message?: Json }[] };
      return recordIn(choices?.[0]?.message?.content);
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
  return {
    sees: false,
    ask: (question, who) =>
      new Promise((resolve, reject) => {
        waiting.push({ who, begin: () => send(question).then(resolve, reject) });
        void goOn();
      }),
  };
}
