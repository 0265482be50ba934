/*
 * Holds the English and German wording of the contracts list, of taking on a client, and of ending
 * or archiving contracts. Some texts depend on a count, and some name a contract or a day that the
 * caller passes in.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * i18next uses a _zero form for a count of 0 even in languages without such a plural, so
 * archiveTitle gives “No contract is left to archive” for 0, “Archive this contract?” for 1 and
 * “Archive 3 contracts?” for 3. closeRenewals has no _zero form: 0 would read “0 renewals do not
 * begin either.” Its _one form shows {{day}} and its _other form {{count}}, so a caller that does
 * not know the number beforehand has to pass both. `expiring` stands here because the page looks
 * it up here, unlike the other status names.
 */
export const words = {
  admin: {
    contractsList: {
      subtitle: [
        'Who is coached, by whom and until when',
        'Wer betreut wird, von wem und bis wann',
      ],
      search: ['Client or title', 'Klient oder Titel'],
      expiring: ['Ending soon', 'Endet bald'],
      allTrainers: ['All trainers', 'Alle Trainer'],
      trainers: ['Trainers', 'Trainer'],
      start_date: ['Start', 'Beginn'],
      end_date: ['End', 'Ende'],
      untitled: ['Untitled contract', 'Vertrag ohne Titel'],
      noTrainer: ['No trainer', 'Kein Trainer'],
      empty: ['No contracts yet', 'Noch keine Verträge'],
      emptyHint: [
        'Invite a client: accepting creates the first contract.',
        'Lade einen Klienten ein: Nimmt er an, entsteht der erste Vertrag.',
      ],
      takeOn: ['Take on a client', 'Klient aufnehmen'],
      pendingContract: [
        'A contract is being prepared for this client. It is completed, and keeps its plans and trainers.',
        'Für diesen Klienten wird schon ein Vertrag vorbereitet. Er wird vervollständigt und behält seine Pläne und Trainer.',
      ],
      presentContract: [
        'This client already has a contract: {{contract}}. The new one comes on top of it.',
        'Dieser Klient hat schon einen Vertrag: {{contract}}. Der neue kommt hinzu.',
      ],
      endedContract: [
        'This client had a contract before: {{contract}}. Renew that one instead: otherwise the renewals go on counting the client as lost.',
        'Dieser Klient hatte schon einen Vertrag: {{contract}}. Verlängere besser diesen: Sonst zählt der Klient bei den Verlängerungen weiter als verloren.',
      ],
      create: ['Create contract', 'Vertrag erstellen'],
      archive: ['Archive', 'Archivieren'],
      archiveTitle_zero: ['No contract is left to archive', 'Kein Vertrag mehr zu archivieren'],
      archiveTitle_one: ['Archive this contract?', 'Diesen Vertrag archivieren?'],
      archiveTitle_other: ['Archive {{count}} contracts?', '{{count}} Verträge archivieren?'],
      end: ['End contract', 'Vertrag beenden'],
      endTitle: ['End this contract?', 'Diesen Vertrag beenden?'],
      closeRunning: [
        'The coaching under a running contract ends today.',
        'Unter einem laufenden Vertrag endet die Betreuung heute.',
      ],
      closeUpcoming: [
        'Where a renewal has not begun, the contract before it runs on.',
        'Hat eine Verlängerung noch nicht begonnen, läuft der Vertrag davor weiter.',
      ],
      closeRenewals_one: [
        'The renewal from {{day}} does not begin either.',
        'Auch die Verlängerung ab {{day}} beginnt nicht mehr.',
      ],
      closeRenewals_other: [
        '{{count}} renewals do not begin either.',
        'Auch {{count}} Verlängerungen beginnen nicht mehr.',
      ],
      closeMessage: [
        'The plans go on in the client’s app until you end them.',
        'Die Pläne laufen in der App des Klienten weiter, bis du sie beendest.',
      ],
      archiveMessage: [
        'Archived contracts stay in the contracts list, under their own filter.',
        'Archivierte Verträge bleiben in der Vertragsliste, unter ihrem eigenen Filter.',
      ],
    },
  },
} satisfies Words;
