/*
 * Supplies the wording for assigning, activating, copying and deleting nutrition plans. Each entry
 * is a pair, English first and German second, and its place in the nesting forms the key, for
 * example `nutrition.plan.copySuffix`. Text in double braces is filled in at lookup, so a key and
 * its placeholders belong together.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `satisfies` checks the shape against `Words` yet keeps the exact keys in the inferred type. Both
 * halves of a pair have to carry the same placeholders: `replaces` needs `date` and `name` in each
 * language, or one of them loses a fact. With the name “Cut”, `copySuffix` gives “Cut (copy)” or
 * “Cut (Kopie)”.
 */
export const words = {
  nutrition: {
    plan: {
      assignTitle: ['Assign a nutrition plan', 'Ernährungsplan zuweisen'],
      active: ['Active', 'Aktiv'],
      activate: ['Activate', 'Aktivieren'],
      deactivate: ['Deactivate', 'Deaktivieren'],
      replaces: [
        'From {{date}}, it replaces “{{name}}”, which then stays inactive.',
        'Ersetzt ab {{date}} den Plan „{{name}}“, der danach inaktiv bleibt.',
      ],
      waits: [
        'The client’s app gets the plan once you open this application on that day.',
        'Die App des Klienten bekommt den Plan, sobald du diese Anwendung an dem Tag öffnest.',
      ],
      followed: ['Today, “{{name}}” applies.', 'Heute gilt „{{name}}“.'],
      noneFollowed: ['Today, the client has no plan.', 'Heute hat der Klient keinen Plan.'],
      deleteMessage: [
        '“{{name}}” will be deleted for good. Any days on which it ran lose their targets. If it is the current plan, the client then needs another. The client’s diary stays.',
        '„{{name}}“ wird endgültig gelöscht. Tage, an denen der Plan schon lief, verlieren ihre Ziele. Ist er der aktuelle, braucht der Klient danach einen anderen. Das Tagebuch des Klienten bleibt erhalten.',
      ],
      planNamePlaceholder: ['For example: Deficit 2,000', 'Zum Beispiel: Defizit 2.000'],
      planFallback: ['Nutrition plan', 'Ernährungsplan'],
      untitledPlan: ['Untitled plan', 'Unbenannter Plan'],
      description: ['Description', 'Beschreibung'],
      noStart: ['No start', 'Kein Beginn'],
      copyHelp: [
        'Targets for single dates keep their date. The copy is inactive until you activate it.',
        'Ziele für einzelne Daten behalten ihr Datum. Die Kopie ist inaktiv, bis du sie aktivierst.',
      ],
      copySuffix: ['{{name}} (copy)', '{{name}} (Kopie)'],
    },
  },
} satisfies Words;
