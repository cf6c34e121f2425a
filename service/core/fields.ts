import { beginning } from '@/lib/beginning';

import { Refusal } from './refusal';

/**
 * The largest number that is accepted. Far larger ones could be stored but not read again, and
 * counting up from 1e300 never ends, since adding one changes nothing.
 */
const MOST = 1_000_000_000;

const bad = (name: string) => new Refusal(400, 'invalid_field', { field: name });

/**
 * What a request carries, read field by field: nothing from outside is used unchecked. Where the
 * app has a type for the request, only the names of its fields can be read.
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
   * For the texts of a sync. If one were refused, its phone would send the same again for ever. So
   * a text that is too long is cut, and a value that is no text becomes an empty one.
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

  /** A whole number. In the query of a URL, it comes as text. */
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
