import type { Words } from '../catalogue';

/** Headlines of views that could not be loaded; the sentences about why stand in `errors`. */
export const error = {
  somethingWentWrong: ['Something went wrong', 'Etwas ist schiefgelaufen'],
} satisfies Words;
