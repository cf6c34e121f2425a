/** The shape that one language gives the other: the same keys and arguments, any wording. */
export type Texts<T> = T extends (...args: infer A) => infer R
  ? (...args: A) => R extends string ? string : R
  : T extends string
    ? string
    : T extends readonly (infer Item)[]
      ? Texts<Item>[]
      : { [Key in keyof T]: Texts<T[Key]> };
