import { isText, isUuid } from '@shared/core/guards';

/** What somebody has typed into a form's fields, to copy it from there. */
export const wordsIn = (fields: object): string =>
  Object.values(fields)
    .filter((value) => isText(value) && value !== '' && !isUuid(value))
    .join('\n');
