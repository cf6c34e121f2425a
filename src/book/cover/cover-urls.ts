const OWN = /\/covers\/[^/]+-(ph|ed)\.(?:jpg|png|webp)(?:\?.*)?$/i;

const kindOf = (url?: string | null) => OWN.exec(url ?? '')?.[1]?.toLowerCase();

/** A cover that a family has photographed. */
export const isPhotoCoverUrl = (url?: string | null): boolean => kindOf(url) === 'ph';

/** One that a family may say is wrong: it comes from the catalogue, and nobody has mended it. */
export const isDisputableCoverUrl = (url?: string | null): boolean => !!url && !kindOf(url);
