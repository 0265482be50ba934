/*
 * Holds the wording of the page on ended and renewed contracts, each entry an English text
 * followed by its German one. The nested keys form the path of a text, so the page's heading is
 * `contracts.renewals.title`.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `satisfies` checks the entries against `Words` but keeps the literal keys in the exported type,
 * which an annotation would widen.
 */
export const words = {
  contracts: {
    renewals: {
      title: ['Contract renewals', 'Vertragsverlängerungen'],
      subtitle: [
        'Whose contract ended, and who stayed',
        'Wessen Vertrag endete und wer geblieben ist',
      ],
      download: ['Download CSV', 'CSV herunterladen'],
      renewedTitle: ['Renewed contract', 'Verlängerter Vertrag'],
      ended: ['Ended', 'Beendet'],
      renewed: ['Renewed', 'Verlängert'],
      rate: ['Renewal rate', 'Verlängerungsquote'],
      averageGap: ['Average pause in days', 'Mittlere Pause in Tagen'],
      emptyTitle: ['No contract ended in this period', 'In diesem Zeitraum endete kein Vertrag'],
      emptyBody: [
        'Every contract that has ended is listed here.',
        'Hier steht jeder beendete Vertrag.',
      ],
      columns: {
        client_name: ['Client', 'Klient'],
        parent_title: ['Contract', 'Vertrag'],
        parent_status: ['Status', 'Status'],
        end_date: ['End', 'Ende'],
        child_start_date: ['New start', 'Neuer Beginn'],
        gap_days: ['Pause in days', 'Pause in Tagen'],
      },
    },
  },
} satisfies Words;
