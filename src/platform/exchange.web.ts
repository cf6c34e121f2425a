import { type Exchange } from './exchange-types';

export type * from './exchange-types';

/** `fetch` wouldn't tell how a request with a photo gets on. */
export const exchange: Exchange = (url, { method, headers, body, signal, onMove }) =>
  new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open(method, url);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    request.upload.onprogress = onMove;
    request.onprogress = onMove;
    request.onload = () =>
      resolve({
        status: request.status,
        text: request.responseText,
        header: (name) => request.getResponseHeader(name),
      });
    request.onerror = request.onabort = () => reject(new Error('The request failed'));
    signal.addEventListener('abort', () => request.abort());
    request.send(body);
  });
