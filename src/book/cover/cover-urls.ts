const OWN = /\/covers\/[^/]+-(ph|ed)\.(?:jpg|png|webp)(?:\?.*)?$/i;

const kindOf = (url?: string | null) => OWN.exec(url ?? '')?.[1]?.toLowerCase();

/** A cover that a family has photographed. */
export const isPhotoCoverUrl = (url?: string | null): boolean => kindOf(url) === 'ph';

/** A cover that a family may report: it comes from the catalogue, and nobody has corrected it. */
export const isDisputableCoverUrl = (url?: string | null): boolean => !!url && !kindOf(url);
