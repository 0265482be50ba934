/*
 * Holds the texts of the client list and its bulk actions, each as a pair with English first and
 * German second. The nesting gives the translation key, so the pair `mine` is read as
 * clients.list.mine. `satisfies` checks the shape against Words and still keeps the exact keys in
 * the type.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Endings _one and _other are the plural forms of i18next: a caller asks for the key without the
 * ending and passes a count, so 1 gives “1 client” and 5 gives “5 clients”. Both forms have to be
 * there even where the German texts are alike. Names in double braces are filled in at the call
 * and must be spelled the same in both languages. Some keys are put together in code: `mine` and
 * `others` come from the groups of the list, `changeTrainer` and `archiveContracts` from the
 * dialogs of the bulk bar. Renaming one of these here means renaming it there.
 */
export const words = {
  clients: {
    list: {
      mine: ['My clients', 'Meine Klienten'],
      others: ['Other clients', 'Andere Klienten'],
      onlyMine: ['Only mine', 'Nur meine'],
      count_one: ['{{count}} client', '{{count}} Klient'],
      count_other: ['{{count}} clients', '{{count}} Klienten'],
      none: ['No clients yet', 'Noch keine Klienten'],
      noneHint: [
        'Clients appear here as soon as they are assigned to you, or you prepare one.',
        'Hier erscheinen Klienten, sobald sie dir zugewiesen sind oder du einen vorbereitest.',
      ],
      notFound: ['Nobody found', 'Niemand gefunden'],
      notFoundHint: ['No client matches “{{search}}”.', 'Kein Klient passt zu „{{search}}“.'],
      notMine: ['None of your own clients', 'Keiner deiner eigenen Klienten'],
      notMineHint_one: [
        '“Only mine” hides {{count}} client.',
        '„Nur meine“ blendet {{count}} Klienten aus.',
      ],
      notMineHint_other: [
        '“Only mine” hides {{count}} clients.',
        '„Nur meine“ blendet {{count}} Klienten aus.',
      ],
      showOthers: ['Show all', 'Alle zeigen'],
      heroTitle: ['Invite your first client', 'Lade deinen ersten Klienten ein'],
      heroHint: [
        'Clients appear here once they have accepted.',
        'Klienten erscheinen hier, sobald sie angenommen haben.',
      ],
      invite: ['Invite a client', 'Klienten einladen'],
      covering: ['Covering {{names}}', 'Vertretung für {{names}}'],
      inGroup: ['Client group: {{name}}', 'Klientengruppe: {{name}}'],
      youCover: ['You are covering for {{names}}', 'Du vertrittst {{names}}'],
      selectPage: ['Select this page', 'Diese Seite auswählen'],
      selectClient: ['Select {{name}}', '{{name}} auswählen'],
      selectedCount: ['{{count}} selected', '{{count}} gewählt'],
      clearSelection: ['Clear selection', 'Auswahl aufheben'],
      changeTrainer: ['Change trainer', 'Trainer wechseln'],
      trainerAssignment: ['Assign a trainer', 'Trainer zuweisen'],
      selectTrainer: ['Choose a trainer', 'Trainer wählen'],
      trainerAssignmentHint: [
        '“Add” puts this person alongside the current trainers. “Change” makes them the only trainer.',
        '„Hinzufügen“ stellt die Person neben die bisherigen Trainer. „Wechseln“ macht sie zum einzigen Trainer.',
      ],
      trainersNow: ['Current trainers: {{names}}', 'Aktuelle Trainer: {{names}}'],
      addTrainer: ['Add', 'Hinzufügen'],
      change: ['Change', 'Wechseln'],
      archiveContracts: ['Archive contracts', 'Verträge archivieren'],
    },
    bulk: {
      trainerChanged_one: [
        'Trainer changed for {{count}} client',
        'Trainer für {{count}} Klienten gewechselt',
      ],
      trainerChanged_other: [
        'Trainer changed for {{count}} clients',
        'Trainer für {{count}} Klienten gewechselt',
      ],
      trainerAdded_one: [
        'Trainer added for {{count}} client',
        'Trainer für {{count}} Klienten hinzugefügt',
      ],
      trainerAdded_other: [
        'Trainer added for {{count}} clients',
        'Trainer für {{count}} Klienten hinzugefügt',
      ],
      contractsArchived_one: ['{{count}} contract archived', '{{count}} Vertrag archiviert'],
      contractsArchived_other: ['{{count}} contracts archived', '{{count}} Verträge archiviert'],
      noContract: [
        'There is no active or pending contract.',
        'Kein Vertrag ist aktiv oder in Vorbereitung.',
      ],
    },
  },
} satisfies Words;
