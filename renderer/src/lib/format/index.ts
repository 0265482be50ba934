/** How values are written for people: in German notation, whatever the interface language. */
export * from './dates';
export * from './health-value';
export * from './numbers';
export * from './units';
