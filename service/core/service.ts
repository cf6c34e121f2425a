import { type Transporter } from 'nodemailer';

import { type Db } from './database';
import { type Model } from './model';

/** What every part of the service works with. */
export type Service = {
  db: Db;
  /** Milliseconds since 1970; tests bring their own clock. */
  now: () => number;
  /** Bytes for ids, tokens and codes; tests bring their own, so that a run can be repeated. */
  random: (size: number) => Uint8Array;
  /** How many rows, and how many books, go into one answer to a sync. */
  pageSize: number;
  /**
   * For trying the app out: whoever asks for a code, such as to sign in, gets it in the answer, and
   * invented books are offered.
   */
  dev: boolean;
  /** Whether anybody may sign up. If not, only the first user and those with an invitation may. */
  signUpOpen: boolean;
  /** Sends e-mail; null when there is no mail server. */
  mail: Transporter | null;
  /**
   * The folder for exported shelves where there is no mail server; null when there is no
   * folder, either.
   */
  outbox: string | null;
  /** Where the service asks about real books; null when it may not ask there. */
  openLibrary: OpenLibrary | null;
  /** Says what books are like, and what stands on photos; null when there is no model. */
  model: Model | null;
  /** Milliseconds between two checks for work that is due. */
  pause: number;
  /** Aborted once the service closes. Work that still waits for an answer writes nothing then. */
  closing: AbortSignal;
};

export type OpenLibrary = {
  url: string;
  /** Milliseconds between two requests. */
  pause: number;
  /** Aborted once the service closes. */
  closing: AbortSignal;
};

/**
 * Local time as the app keeps it: "2026-03-01 08:15:00". `zone` is how many minutes a phone's clock
 * is ahead of UTC; without it, the service's own zone counts.
 */
export function localTime(at: number, zone = -new Date(at).getTimezoneOffset()): string {
  return new Date(at + zone * 60_000).toISOString().slice(0, 19).replace('T', ' ');
}

export function newId({ random }: Pick<Service, 'random'>): string {
  const bytes = Buffer.from(random(16));
  bytes[6] = (bytes[6] & 0x0f) | 0x40;
  bytes[8] = (bytes[8] & 0x3f) | 0x80;
  return bytes.toString('hex').replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5');
}

/** Text of `size` signs drawn evenly from `signs`. */
export function randomText({ random }: Pick<Service, 'random'>, size: number, signs: string) {
  const limit = 256 - (256 % signs.length);
  let text = '';
  while (text.length < size) {
    for (const byte of random(size)) {
      if (byte < limit && text.length < size) text += signs[byte % signs.length];
    }
  }
  return text;
}
