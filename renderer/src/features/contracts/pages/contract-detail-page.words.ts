/*
 * Holds the texts around a contract's detail page, each as a pair of English first and German
 * second. `satisfies Words` checks the shape of the tree while the object keeps its own precise
 * type. The keys are the paths that components and helpers pass to `t`, and some of those paths
 * are put together at run time, so a search for the full key doesn't find every use.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The entries under `tabs` are reached by the tab's id, those under `history` by a milestone's id
 * or by `goal` plus the kind of event, as in `goalCompleted`. Both languages of a pair need the
 * same placeholders, since the caller passes one set of values: `goalRange` with 80, 75 and kg
 * reads "80 → 75 kg" in either. `$t(...)` inserts another entry, so `renewInstead` always quotes
 * the current label of `renew`. The history test compares English wording such as "Contract
 * edited" and "Goal completed: 5 km", so a change to those texts has to be made there too.
 */
export const words = {
  clients: { goals: { consent: { badge: ['Locked', 'Gesperrt'] } } },
  contracts: {
    status: {
      upcoming: ['Upcoming', 'Anstehend'],
      expired: ['Expired', 'Abgelaufen'],
      unknown: ['Unknown', 'Unbekannt'],
    },
    detail: {
      notFoundTitle: ['Contract not found', 'Vertrag nicht gefunden'],
      notFoundBody: [
        'It was deleted, or you have no access to it.',
        'Er wurde gelöscht, oder du hast keinen Zugriff darauf.',
      ],
      untitled: ['Untitled contract', 'Vertrag ohne Titel'],
      metaNumber: ['No. {{number}}', 'Nr. {{number}}'],
      renewedFrom: ['Renewed from {{title}}', 'Verlängerung von {{title}}'],
      renewedAs: ['Renewed as {{title}}', 'Verlängert als {{title}}'],
      renewalCalledOff: ['Renewal called off: {{title}}', 'Verlängerung aufgehoben: {{title}}'],
      previousContract: ['the previous contract', 'Vorvertrag'],
      nextContract: ['the next contract', 'Folgevertrag'],
      renew: ['Renew', 'Verlängern'],
      cancelRenewal: ['Cancel renewal', 'Verlängerung abbrechen'],
      renewHeading: ['Renew contract', 'Vertrag verlängern'],
      renewIntro: [
        'Creates a new contract with the same trainers, which takes over from this one on its first day. Plans, habits and surveys go on.',
        'Erstellt einen neuen Vertrag mit denselben Trainern, der diesen an seinem ersten Tag ablöst. Pläne, Gewohnheiten und Fragebögen laufen weiter.',
      ],
      close: ['Close', 'Schließen'],
      coversPast: [
        'Past days count as well: what was planned and not done is missed.',
        'Auch vergangene Tage zählen: Was geplant und nicht erledigt war, gilt als versäumt.',
      ],
      newStartDate: ['New start', 'Neuer Beginn'],
      newEndDate: ['New end', 'Neues Ende'],
      autoRenewNext: [
        'Renew the new contract automatically',
        'Neuen Vertrag automatisch verlängern',
      ],
      copyCustomFields: ['Copy custom fields', 'Eigene Felder übernehmen'],
      reopened: [
        'Active again, it also covers the days since it ended.',
        'Wieder aktiv, gilt er auch für die Tage seit seinem Ende.',
      ],
      renewInstead: [
        '“$t(contracts.detail.renew)” leaves them out if the new contract begins today.',
        '„$t(contracts.detail.renew)“ lässt sie aus, wenn der neue Vertrag heute beginnt.',
      ],
      lastDay: ['Last day: {{date}}', 'Letzter Tag: {{date}}'],
      tabs: {
        overview: ['Overview', 'Übersicht'],
        goals: ['Goals', 'Ziele'],
        custom: ['Custom fields', 'Eigene Felder'],
        history: ['History', 'Verlauf'],
      },
      fields: {
        title: ['Title', 'Titel'],
        contract_number: ['Contract number', 'Vertragsnummer'],
        start_date: ['Start', 'Beginn'],
        end_date: ['End', 'Ende'],
        notes: ['Notes', 'Notizen'],
      },
      figures: {
        total_goals: ['Goals', 'Ziele'],
        active_goals: ['In progress', 'In Arbeit'],
        completed_goals: ['Completed', 'Erreicht'],
        completion_rate: ['Completion', 'Zielerreichung'],
      },
      roster: {
        title: ['Trainers', 'Trainer'],
        add: ['Add trainer', 'Trainer hinzufügen'],
        removeMessage: [
          'The client is no longer coached by this trainer under this contract.',
          'Unter diesem Vertrag betreut dieser Trainer den Klienten dann nicht mehr.',
        ],
        renewal: [
          'Trainers under the renewal, from {{day}}: {{names}}',
          'Trainer unter der Verlängerung, ab {{day}}: {{names}}',
        ],
      },
      seed: {
        title: ['Goal', 'Ziel'],
        target: ['Target', 'Zielwert'],
      },
      noGoals: ['No goals yet', 'Noch keine Ziele'],
      noGoalsBody: [
        'Goals added here belong to this contract. The client’s workspace shows all their goals.',
        'Hier hinzugefügte Ziele gehören zu diesem Vertrag. Alle Ziele stehen beim Klienten.',
      ],
      attachGoal: ['Add goal', 'Ziel hinzufügen'],
      detachGoal: ['Remove goal', 'Ziel entfernen'],
      detachMessage: [
        'The goal is removed for the client too.',
        'Das Ziel wird auch für den Klienten entfernt.',
      ],
      completed: ['Completed', 'Erreicht'],
      lockedTarget: [
        'Target {{target}} {{unit}} · the client does not share this data',
        'Ziel {{target}} {{unit}} · der Klient teilt diese Daten nicht',
      ],
      goalRange: ['{{start}} → {{target}} {{unit}}', '{{start}} → {{target}} {{unit}}'],
      currently: ['currently {{value}} {{unit}}', 'aktuell {{value}} {{unit}}'],
      goalDeadline: ['by {{date}}', 'bis {{date}}'],
      history: {
        emptyTitle: ['No history yet', 'Noch kein Verlauf'],
        signed: ['Contract signed', 'Vertrag unterschrieben'],
        fromRenewal: ['Created by a renewal', 'Durch Verlängerung entstanden'],
        drafted: ['Contract drafted', 'Vertrag erstellt'],
        edited: ['Contract edited', 'Vertrag bearbeitet'],
        statusChanged: ['Status changed to {{status}}', 'Neuer Status: {{status}}'],
        statusFrom: ['before: {{status}}', 'vorher: {{status}}'],
        changesHidden: [
          'Only owners and managers see changes to the contract.',
          'Änderungen am Vertrag sehen nur Inhaber und Manager.',
        ],
        untitled: ['Untitled', 'Ohne Titel'],
        goalAdded: ['Goal added: {{title}}', 'Ziel hinzugefügt: {{title}}'],
        goalCompleted: ['Goal completed: {{title}}', 'Ziel erreicht: {{title}}'],
        goalDetached: ['Goal removed: {{title}}', 'Ziel entfernt: {{title}}'],
        goalEdited: ['Goal edited: {{title}}', 'Ziel bearbeitet: {{title}}'],
      },
    },
  },
} satisfies Words;
