import { Refusal } from './refusal';

const bad = (name: string) => new Refusal(400, 'invalid_field', { field: name });

/** What a request carries, read field by field: nothing from outside is used unchecked. */
export class Fields {
  private readonly values: Record<string, unknown>;

  constructor(values: unknown) {
    const isRecord = typeof values === 'object' && values !== null && !Array.isArray(values);
    this.values = isRecord ? (values as Record<string, unknown>) : {};
  }

  has(name: string): boolean {
    return this.values[name] !== undefined && this.values[name] !== null;
  }

  raw(name: string): unknown {
    return this.values[name];
  }

  /** Trimmed text; empty when absent. */
  text(name: string, max = 2000): string {
    const value = this.values[name] ?? '';
    if (typeof value !== 'string' || value.length > max) throw bad(name);
    return value.trim();
  }

  required(name: string, max = 2000): string {
    const value = this.text(name, max);
    if (!value) throw bad(name);
    return value;
  }

  textOrNull(name: string, max = 2000): string | null {
    return this.text(name, max) || null;
  }

  number(name: string): number | null {
    const value = this.values[name] ?? null;
    if (value !== null && (typeof value !== 'number' || !Number.isFinite(value))) throw bad(name);
    return value as number | null;
  }

  flag(name: string): boolean {
    return this.values[name] === true;
  }

  texts(name: string, max = 500): string[] {
    const value = this.values[name] ?? [];
    if (!Array.isArray(value) || value.length > max) throw bad(name);
    return value.filter((item): item is string => typeof item === 'string');
  }

  records(name: string, max = 500): Fields[] {
    const value = this.values[name] ?? [];
    if (!Array.isArray(value) || value.length > max) throw bad(name);
    return value.map((item) => new Fields(item));
  }
}
