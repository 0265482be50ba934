import type { Words } from '@/i18n/catalogue';

export const words = {
  clients: {
    gone: ['This client is no longer yours', 'Dieser Klient gehört nicht mehr zu dir'],
    noContract: ['No contract', 'Kein Vertrag'],
    contract: ['Contract: {{title}}', 'Vertrag: {{title}}'],
    since: ['since {{date}}', 'seit {{date}}'],
    editName: ['Edit name', 'Namen bearbeiten'],
    firstName: ['First name', 'Vorname'],
    lastName: ['Last name', 'Nachname'],
    nameSaved: ['Name saved', 'Name gespeichert'],
  },
} satisfies Words;

declare module '@/i18n/catalogue' {
  interface WordFiles {
    clientDetailPage: typeof words;
  }
}
