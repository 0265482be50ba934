import type { Words } from './catalogue';

/** The texts of every screen, by the path of their file. */
export const wordFiles = import.meta.glob<Words>('../**/*.words.ts', {
  eager: true,
  import: 'words',
});
