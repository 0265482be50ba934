/*
 * Holds the texts of the load view and its popover under `clients.insightsPack.belastung`, each as
 * a pair with English first and German second. Components ask for them without the first two
 * levels, as in `belastung.acute.title`. The keys under `placement` and `row` are completed at run
 * time from values in the code and the payload, so they must keep the spelling of those values.
 * `row` has no entry for tonnage because the split of the load drops that row before it looks up a
 * name. The strength and cardio names also serve as column headings in the weekly table, so a new
 * wording shows in both places.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Keys ending in `_one` and `_other` are plural forms that i18next picks by `count`, while callers
 * use the key without the ending. For `needsDays`, a count of 1 gives "1 more day" and 3 gives "3
 * more days". Whole sentences are kept for each form because the German verb changes too, from
 * "fehlt" to "fehlen". Placeholders differ in what they expect: `refChronic` gets a load already
 * formatted for its unit, so the text names none, whereas `acute.today` gets a bare number and
 * adds "AU" itself. Both languages must use the same placeholder names.
 */
export const words = {
  clients: {
    insightsPack: {
      belastung: {
        fallbackTitle: ['Training load from sessions', 'Trainingslast aus den Einheiten'],
        dailyStrain: ['Daily strain', 'Tagesbelastung'],
        strainNotLoaded: [
          'The daily strain has not been loaded from the server.',
          'Die Tagesbelastung wurde nicht vom Server geladen.',
        ],
        why: {
          button: ['Why?', 'Warum?'],
          buttonAria: ['Why? About Load', 'Warum? Zur Belastung'],
          title: ['What load means', 'Was Belastung bedeutet'],
          arc: [
            'The tile shows the daily strain from the watch, on a scale from 0 to 21. “Live” marks the day that is still running.',
            'Die Kachel zeigt die Tagesbelastung aus der Uhr auf einer Skala von 0 bis 21. „Live“ kennzeichnet den laufenden Tag.',
          ],
        },
        placement: {
          inside: [
            'The weekly load lies within this client’s usual range.',
            'Die Wochenlast liegt im gewohnten Bereich dieses Klienten.',
          ],
          above: [
            'The weekly load lies above this client’s usual range.',
            'Die Wochenlast liegt über dem gewohnten Bereich dieses Klienten.',
          ],
          below: [
            'The weekly load lies below this client’s usual range.',
            'Die Wochenlast liegt unter dem gewohnten Bereich dieses Klienten.',
          ],
          noBasis: [
            'There is no chronic baseline to compare with yet.',
            'Für einen Vergleich fehlt noch die chronische Basis.',
          ],
        },
        nothingLogged: ['No sessions logged yet.', 'Noch keine Einheiten erfasst.'],
        row: {
          kraft_au: ['Strength', 'Kraft'],
          cardio_au: ['Cardio', 'Cardio'],
          wochenlast: ['Weekly load', 'Wochenlast'],
        },
        unit: {
          au: ['AU', 'AU'],
          kg: ['kg', 'kg'],
        },
        tonnes: ['{{value}} t', '{{value}} t'],
        noReference: ['no earlier data', 'keine früheren Daten'],
        refChronic: ['chronic {{value}} per week', 'chronisch {{value}} je Woche'],
        trackAria: ['Share of {{name}}', 'Anteil {{name}}'],
        acute: {
          title: ['Acute load', 'Akute Last'],
          hint: ['trailing 7 days, AU', 'jeweils 7 Tage, AU'],
          today: ['Today {{value}} AU', 'Heute {{value}} AU'],
          range: ['usual range {{lower}}–{{upper}}', 'gewohnter Bereich {{lower}}–{{upper}}'],
        },
        weeks: {
          title: ['Load per week', 'Last je Woche'],
          total: ['Total', 'Summe'],
        },
        strip: {
          title: ['Daily load', 'Last je Tag'],
          outside_one: [
            '{{count}} day outside the usual range',
            '{{count}} Tag außerhalb des gewohnten Bereichs',
          ],
          outside_other: [
            '{{count}} days outside the usual range',
            '{{count}} Tage außerhalb des gewohnten Bereichs',
          ],
          noBasis: ['{{count}} without a baseline', '{{count}} ohne Vergleichsbasis'],
        },
        loadRecovery: {
          title: ['Load and recovery', 'Belastung und Erholung'],
          seriesTitle: ['last {{days}} days', 'letzte {{days}} Tage'],
          axisLoad: ['Load (AU)', 'Last (AU)'],
          axisRecovery: ['Recovery', 'Erholung'],
          withheld: [
            'The client has not shared the recovery data.',
            'Der Klient hat die Erholungsdaten nicht freigegeben.',
          ],
          noRecovery: [
            'There is no recovery score for these days.',
            'Für diese Tage gibt es keinen Erholungswert.',
          ],
          needsDays_one: [
            'The comparison needs {{count}} more day with a recovery score.',
            'Für den Vergleich fehlt noch {{count}} Tag mit Erholungswert.',
          ],
          needsDays_other: [
            'The comparison needs {{count}} more days with a recovery score.',
            'Für den Vergleich fehlen noch {{count}} Tage mit Erholungswert.',
          ],
          scatterTitle: ['Recovery by the day’s load', 'Erholung nach der Last des Tages'],
          median: [
            'Median {{load}} AU · recovery {{recovery}}',
            'Median {{load}} AU · Erholung {{recovery}}',
          ],
          recent: ['Last {{count}} days', 'Letzte {{count}} Tage'],
        },
      },
    },
  },
} satisfies Words;
