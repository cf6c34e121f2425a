/**
 * The dictionary explains to grown-ups, with all details. This is how it begins: "any of numerous
 * small rodents (...); ..." are "small rodents".
 */
export const inShort = (explanation: string): string =>
  explanation
    .replace(/\s*\([^)]*\)/g, '')
    .replace(/^\s*((primarily )?(temporal|spatial) sense|used of [^;]*);/, '')
    // "A small brush; has a long handle; used to clean the teeth" would say too little.
    .replace(/^(.{20,}?)[;:].*/, '$1')
    .replace(/^\s*(any|one) of (the |a )?(numerous |various |several |larger )*/, '')
    .trim() || explanation;
