/**
 * The server's vocabulary for search reports. Only catalogues are listed: the roster, the global
 * search and chat are searched by clients' names.
 */
export const SEARCH_DOMAINS = ['food', 'exercise', 'recipe'] as const;
export const SEARCH_SURFACES = ['picker', 'library'] as const;
export const SEARCH_TRIGGERS = ['typed', 'barcode'] as const;

export type SearchDomain = (typeof SEARCH_DOMAINS)[number];
export type SearchSurface = (typeof SEARCH_SURFACES)[number];
