import { beginning } from '@/lib/beginning';

import { Refusal } from './refusal';

/** Beyond it a column couldn't be read again, and counting on would come to no end. */
const MOST = 1_000_000_000;

const bad = (name: string) => new Refusal(400, 'invalid_field', { field: name });

/**
 * What a request carries, read field by field: nothing from outside is used unchecked. Names are
 * those that the app sends, where its type of the request is known.
 */
export class Fields<Name extends string = string> {
  private readonly values: Record<string, unknown>;

  constructor(values: unknown) {
    const isRecord = typeof values === 'object' && values !== null && !Array.isArray(values);
    this.values = isRecord ? (values as Record<string, unknown>) : {};
  }

  has(name: Name): boolean {
    return this.values[name] !== undefined && this.values[name] !== null;
  }

  raw(name: Name): unknown {
    return this.values[name];
  }

  /** Trimmed text; empty when absent. */
  text(name: Name, max = 2000): string {
    const value = this.values[name] ?? '';
    if (typeof value !== 'string' || value.length > max) throw bad(name);
    return value.trim();
  }

  /**
   * Text of a sync, which its phone would send again for ever if it were refused: what is too long
   * is cut, and what is no text is none.
   */
  cut(name: Name, max: number): string {
    const value = this.values[name];
    return typeof value === 'string' ? beginning(value.trim(), max) : '';
  }

  required(name: Name, max = 2000): string {
    const value = this.text(name, max);
    if (!value) throw bad(name);
    return value;
  }

  textOrNull(name: Name, max = 2000): string | null {
    return this.text(name, max) || null;
  }

  /** A whole number; an address carries it as text. */
  number(name: Name): number | null {
    const value = this.values[name] ?? '';
    if (value === '') return null;
    const number = typeof value === 'string' ? Number(value) : (value as number);
    if (!Number.isInteger(number) || Math.abs(number) > MOST) throw bad(name);
    return number;
  }

  flag(name: Name): boolean {
    return this.values[name] === true;
  }

  texts(name: Name, max = 500): string[] {
    const value = this.values[name] ?? [];
    if (!Array.isArray(value) || value.length > max) throw bad(name);
    return value.filter((item): item is string => typeof item === 'string');
  }

  records(name: Name, max = 500): Fields[] {
    const value = this.values[name] ?? [];
    if (!Array.isArray(value) || value.length > max) throw bad(name);
    return value.map((item) => new Fields(item));
  }
}

export type FieldsOf<Request> = Fields<Extract<keyof Request, string>>;
