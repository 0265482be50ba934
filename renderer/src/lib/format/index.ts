/** How values are written for people: in German notation, unless the caller names a locale. */
export * from './dates';
export * from './health-value';
export * from './numbers';
export * from './units';
