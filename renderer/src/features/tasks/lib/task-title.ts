import { containsText } from '@shared/text/contains-text';

/** A task that recurs for each client has one title for all of them. */
export const taskTitle = (title: string, clientName: string | undefined): string =>
  clientName && !containsText(clientName, title) ? `${title} · ${clientName}` : title;
