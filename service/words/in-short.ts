/**
 * The dictionary explains to grown-ups, with all details. This is how it begins: "any of numerous
 * small rodents (...); ..." are "small rodents".
 */
export const inShort = (explanation: string): string =>
  explanation
    .replace(/\s*\([^)]*\)/g, '')
    .replace(/^\s*((primarily )?(temporal|spatial) sense|used of [^;]*);/, '')
    .replace(/[;:].*/, '')
    .replace(/^\s*(any|one) of (the |a )?(numerous |various |several |larger )*/, '')
    .trim() || explanation;
