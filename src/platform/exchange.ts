import { type Exchange } from './exchange-types';

export type * from './exchange-types';

/**
 * Phones only tell how an answer moves. Large requests go through `startUpload`, which also tells
 * how they get on.
 */
export const exchange: Exchange = async (url, { onMove, ...request }) => {
  const answer = await fetch(url, request);
  onMove();
  const text = answer.body ? await read(answer.body, onMove) : await answer.text();
  return { status: answer.status, text, header: (name) => answer.headers.get(name) };
};

async function read(body: ReadableStream<Uint8Array>, onMove: () => void): Promise<string> {
  const reader = body.getReader();
  const decoder = new TextDecoder();
  let text = '';
  for (;;) {
    const { done, value } = await reader.read();
    if (done) return text + decoder.decode();
    text += decoder.decode(value, { stream: true });
    onMove();
  }
}
