/** Random choices, which are always the same for the same seed. */
export class Chance {
  constructor(private state: number) {}

  /** From 0 to below 1. */
  next = (): number => {
    this.state = (this.state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(this.state ^ (this.state >>> 15), 1 | this.state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };

  below = (limit: number): number => Math.floor(this.next() * limit);
  maybe = (share: number): boolean => this.next() < share;
  pick = <T>(among: readonly T[]): T => among[this.below(among.length)]!;
  bytes = (size: number): Uint8Array => Uint8Array.from({ length: size }, () => this.below(256));
}
