import { resourceFor } from './catalogue';
import { wordFiles } from './word-files';

/** Merged when the page is built, which then loads the texts of one language at a time. */
export const texts = resourceFor(wordFiles, 'en');
