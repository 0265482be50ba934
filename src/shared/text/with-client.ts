import { containsText } from './contains-text';

/** A title that the records of many clients share, such as a task that recurs for each, tells whose it is. */
export const withClient = (title: string, clientName: string | undefined): string =>
  clientName && !containsText(clientName, title) ? `${title} · ${clientName}` : title;
