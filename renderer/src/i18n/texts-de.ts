import { resourceFor } from './catalogue';
import { wordFiles } from './word-files';

/** See the English ones. */
export const texts = resourceFor(wordFiles, 'de');
