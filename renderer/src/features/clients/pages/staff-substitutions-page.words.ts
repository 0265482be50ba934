/*
 * Holds the English and German wording for the substitutions page, its cards and its form, each
 * text as a pair with English first. The keys under `groups` must match the group names in the
 * page, which builds the translation key from them. There are four status texts but three groups,
 * since ended and cancelled rows share a heading.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `choose` and `personRequired` read the same in English but differ in German, so they cannot be
 * merged. `cancelTitle` labels the button that confirms, `keep` the one that backs out, and
 * `cancelSubstitutionTooltip` is the message of that dialog. `from` and `to` must keep their names
 * in both languages.
 */
export const words = {
  clients: {
    substitutions: {
      subtitle: ['Who covers for whom, and until when', 'Wer wen vertritt, und bis wann'],
      add: ['Add substitution', 'Vertretung eintragen'],
      empty: ['No substitutions', 'Keine Vertretungen'],
      emptyHint: [
        'A substitute sees an absent colleague’s clients for as long as the absence lasts.',
        'Eine Vertretung sieht die Klienten eines abwesenden Kollegen, solange die Abwesenheit dauert.',
      ],
      groups: {
        active: ['Active', 'Aktiv'],
        upcoming: ['Upcoming', 'Anstehend'],
        past: ['Past and cancelled', 'Vergangen und abgesagt'],
      },
      statusActive: ['Active', 'Aktiv'],
      statusUpcoming: ['Upcoming', 'Anstehend'],
      statusCancelled: ['Cancelled', 'Abgesagt'],
      statusEnded: ['Ended', 'Beendet'],
      absentLabel: ['Absent', 'Abwesend'],
      substituteLabel: ['Substitute', 'Vertretung'],
      substituteLeft: [
        'The substitute is no longer in the team.',
        'Die Vertretung ist nicht mehr im Team.',
      ],
      substituteAway: [
        'The substitute is absent from {{from}} to {{to}}.',
        'Die Vertretung ist vom {{from}} bis {{to}} selbst abwesend.',
      ],
      withoutTeam: [
        'Only for clients whom this person coaches, not for their team.',
        'Gilt nur für Klienten, die diese Person selbst betreut, nicht für ihr Team.',
      ],
      choose: ['Choose a colleague', 'Kollegen wählen'],
      firstDay: ['First day', 'Erster Tag'],
      lastDay: ['Last day', 'Letzter Tag'],
      reason: ['Reason', 'Grund'],
      notes: ['Notes', 'Notizen'],
      personRequired: ['Choose a colleague', 'Wähle einen Kollegen'],
      samePerson: ['Nobody can cover for themselves', 'Niemand kann sich selbst vertreten'],
      dayRequired: ['Choose a day', 'Wähle einen Tag'],
      endBeforeStart: ['The last day is before the first', 'Der letzte Tag liegt vor dem ersten'],
      cancelTitle: ['Cancel substitution', 'Vertretung absagen'],
      cancelQuestion: ['Cancel this substitution?', 'Diese Vertretung absagen?'],
      cancelSubstitutionTooltip: [
        'The substitute then sees only clients whom they may see anyway.',
        'Die Vertretung sieht dann nur noch Klienten, die sie ohnehin sehen darf.',
      ],
      keep: ['Keep it', 'Beibehalten'],
    },
  },
} satisfies Words;
