/*
 * Holds the texts of the medication feature as pairs, English first and German second, nested
 * under the key `medication`. Several keys are bound to values elsewhere: the message of a
 * `MedicationError`, such as `medication.invalidWindow`, is the path to its text here, and `mode`
 * has one entry for each of `MODES`. Renaming such a key therefore means renaming it on both
 * sides. Parts in double braces, such as `{{timezone}}`, are filled in when the text is shown and
 * must keep the same name in both languages.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `satisfies` checks the shape but keeps the exact keys in the type, which an annotation with
 * `Words` would widen. The endings `_one` and `_other` mark the singular and plural of one text,
 * chosen by `count`, so both are needed. Limits are written out as plain text: the 90 days under
 * `lookback` repeat `LOOKBACK_DAYS`, and the 366 days repeat the longest window of the model.
 * Changing a constant does not change these sentences, so they have to be edited along with it, in
 * both languages.
 */
export const words = {
  medication: {
    disclaimer: [
      'A model under the assumptions below, not a measured value and not dosing advice. Nothing you enter here is saved. Times are in {{timezone}}.',
      'Ein Modell unter den folgenden Annahmen, kein Messwert und keine Dosierempfehlung. Deine Eingaben hier werden nicht gespeichert. Zeiten gelten in {{timezone}}.',
    ],
    noItems: ['Nothing to model', 'Nichts zu modellieren'],
    noItemsHelp: [
      'The curve is drawn from the items of the client’s supplement plans.',
      'Die Kurve entsteht aus den Einträgen der Supplementpläne des Klienten.',
    ],
    shownSubstance: ['Curve of', 'Kurve für'],
    fromDay: ['First day', 'Erster Tag'],
    toDay: ['Last day', 'Letzter Tag'],
    doses: ['Doses', 'Einnahmen'],
    mode: {
      planned: ['Planned', 'Geplant'],
      documented: ['Documented', 'Dokumentiert'],
      simulation: ['Simulation', 'Simulation'],
    },
    timeAssumption: ['Assumed time of intake', 'Angenommene Einnahmezeit'],
    assumption: {
      none: ['No assumption', 'Keine Annahme'],
      scheduled: ['At the planned time', 'Zur geplanten Zeit'],
      recorded: ['When it was confirmed', 'Bei der Bestätigung'],
    },
    planned: ['Planned doses', 'Geplante Dosen'],
    assumedHistory: ['Assumed history', 'Angenommener Verlauf'],
    chartLabel: ['Model value over time in {{unit}}', 'Modellwert im Zeitverlauf in {{unit}}'],
    noCurve: ['No curve', 'Keine Kurve'],
    mapFirst: [
      'Map an item below to its substance.',
      'Ordne unten einem Eintrag seinen Wirkstoff zu.',
    ],
    noDoses: [
      'There is no dose of this substance in or shortly before the period.',
      'Im Zeitraum und kurz davor gibt es keine Dosis dieses Wirkstoffs.',
    ],
    seeIssues: ['The notes below say what is missing.', 'Die Hinweise darunter sagen, was fehlt.'],
    unmappedItems_one: [
      '{{count}} item is not fully mapped, so the curve may lack doses.',
      '{{count}} Eintrag ist nicht vollständig zugeordnet; der Kurve können daher Dosen fehlen.',
    ],
    unmappedItems_other: [
      '{{count}} items are not fully mapped, so the curve may lack doses.',
      '{{count}} Einträge sind nicht vollständig zugeordnet; der Kurve können daher Dosen fehlen.',
    ],
    issues: {
      amount: [
        'left out, because the supplement plan states no amount. Enter it there, under “Amount” and “Unit”.',
        'nicht enthalten, weil im Supplementplan keine Menge steht. Trag sie dort unter „Menge“ und „Einheit“ ein.',
      ],
      strength: [
        'left out, because the amount in milligrams is unknown. Enter the strength per unit.',
        'nicht enthalten, weil die Menge in Milligramm unbekannt ist. Trag die Stärke je Einheit ein.',
      ],
      time: [
        'doses without a usable time are left out. It is missing, or a clock change skips or repeats it.',
        'Dosen ohne brauchbare Uhrzeit sind nicht enthalten. Die Uhrzeit fehlt oder fällt in eine Zeitumstellung.',
      ],
      rule: [
        'left out, because the schedule cannot be modelled faithfully.',
        'nicht enthalten, weil sich der Zeitplan nicht verlässlich abbilden lässt.',
      ],
      history: [
        'confirmations record neither dose nor time of intake. A line needs an assumed time and uses the dose planned for that day.',
        'Bestätigungen enthalten weder Dosis noch Einnahmezeit. Eine Linie braucht eine angenommene Zeit und nutzt die für den Tag geplante Dosis.',
      ],
      lookback: [
        'doses from more than 90 days before the period are left out.',
        'Dosen von mehr als 90 Tagen vor dem Zeitraum sind nicht enthalten.',
      ],
    },
    invalidParameters: [
      'Check the parameters: half-lives up to 8784 hours, bioavailability up to 1, volume from 0.001 to 100,000 litres, all above 0.',
      'Prüfe die Parameter: Halbwertszeiten bis 8784 Stunden, Bioverfügbarkeit bis 1, Volumen von 0,001 bis 100.000 Liter, alle über 0.',
    ],
    invalidWindow: [
      'Choose a period of 1 to 366 days.',
      'Wähle einen Zeitraum von 1 bis 366 Tagen.',
    ],
    invalidDose: [
      'Enter an amount, an interval, an unambiguous start and 1 to 366 whole days.',
      'Trag Menge, Abstand, einen eindeutigen Beginn und 1 bis 366 ganze Tage ein.',
    ],
    tooManyEvents: [
      'There are too many doses to draw them faithfully. Choose a shorter period.',
      'Es sind zu viele Dosen, um sie verlässlich zu zeichnen. Wähle einen kürzeren Zeitraum.',
    ],
    incompleteData: [
      'The doses could not be read completely, so nothing is drawn.',
      'Die Dosen konnten nicht vollständig gelesen werden, daher wird nichts gezeichnet.',
    ],
    parameters: ['Model parameters', 'Modellparameter'],
    halfLife: ['Half-life (h)', 'Halbwertszeit (h)'],
    absorption: ['Absorption half-life (h)', 'Resorptionshalbwertszeit (h)'],
    concentration: ['Show as a concentration', 'Als Konzentration zeigen'],
    availability: ['Bioavailability (0 to 1)', 'Bioverfügbarkeit (0 bis 1)'],
    litres: ['Distribution volume (L)', 'Verteilungsvolumen (L)'],
    referenceValue: ['Reference: {{hours}} h', 'Referenz: {{hours}} h'],
    range: ['range {{low}} to {{high}} h', 'Spanne {{low}} bis {{high}} h'],
    valueType: {
      mean: ['mean', 'Mittelwert'],
      approximate: ['approximate', 'Näherungswert'],
      rangeMidpoint: ['middle of the range', 'Mitte der Spanne'],
    },
    unchecked: [
      'This value was not checked against its primary source.',
      'Dieser Wert wurde nicht an der Primärquelle geprüft.',
    ],
    openSource: ['Open the source', 'Quelle öffnen'],
    searchSource: ['Search for sources', 'Nach Quellen suchen'],
    customHint: [
      'The half-life is your own entry and has no source.',
      'Die Halbwertszeit ist deine eigene Angabe und hat keine Quelle.',
    ],
    notes: {
      studySpecific: [
        'Holds for the conditions of one study.',
        'Gilt für die Bedingungen einer Studie.',
      ],
      endogenous: [
        'What the body makes itself is not included.',
        'Was der Körper selbst bildet, ist nicht enthalten.',
      ],
      metabolites: [
        'Active metabolites are not included.',
        'Wirksame Metaboliten sind nicht enthalten.',
      ],
      release: [
        'The modified release is not modelled.',
        'Die veränderte Freisetzung wird nicht abgebildet.',
      ],
      nonlinear: [
        'The half-life depends on the dose.',
        'Die Halbwertszeit hängt von der Dosis ab.',
      ],
      effect: [
        'The effect can outlast the substance.',
        'Die Wirkung kann den Wirkstoff überdauern.',
      ],
      thyroid: [
        'Thyroid function changes the half-life.',
        'Die Schilddrüsenfunktion verändert die Halbwertszeit.',
      ],
      salt: [
        'Amounts are those of the salt, not of the active substance.',
        'Mengen gelten für das Salz, nicht für den Wirkstoff.',
      ],
      multiphase: [
        'Elimination has several phases; the model has one.',
        'Die Ausscheidung hat mehrere Phasen, das Modell nur eine.',
      ],
      interactionDependent: [
        'Other medication and metabolism can change it greatly.',
        'Andere Medikamente und der Stoffwechsel können sie stark verändern.',
      ],
      estimated: ['The value is an estimate.', 'Der Wert ist geschätzt.'],
      effectiveAccumulation: [
        'This is the effective half-life of accumulation, not the terminal one.',
        'Das ist die effektive Halbwertszeit der Anreicherung, nicht die terminale.',
      ],
    },
    items: ['Items and their substances', 'Einträge und ihre Wirkstoffe'],
    mapped: ['Mapped', 'Zugeordnet'],
    unmapped: ['Not mapped', 'Nicht zugeordnet'],
    excluded: ['Excluded', 'Ausgeschlossen'],
    mappingHint: [
      'Choose each substance of the product in the form in which it is taken.',
      'Wähle jeden Wirkstoff des Produkts in der Form, in der er eingenommen wird.',
    ],
    exclude: [
      'Leave this item out of every curve',
      'Diesen Eintrag in keiner Kurve berücksichtigen',
    ],
    substance: ['Substance', 'Wirkstoff'],
    custom: ['Custom substance', 'Eigener Wirkstoff'],
    substanceName: ['Name of the substance', 'Name des Wirkstoffs'],
    strength: ['Strength (mg per {{unit}})', 'Stärke (mg je {{unit}})'],
    unit: ['unit', 'Einheit'],
    strengthHint: [
      'Leave it empty for mg, g and µg, if that is the mass of the substance',
      'Für mg, g und µg leer lassen, wenn das die Masse des Wirkstoffs ist',
    ],
    combinationStrength: [
      'Needed for each substance of a combination',
      'Für jeden Wirkstoff einer Kombination nötig',
    ],
    addComponent: ['Add substance', 'Wirkstoff hinzufügen'],
    removeComponent: ['Remove substance', 'Wirkstoff entfernen'],
    scenario: ['Scenario', 'Szenario'],
    addScenario: ['Add scenario', 'Szenario hinzufügen'],
    removeScenario: ['Remove scenario', 'Szenario entfernen'],
    scenarioFields: {
      label: ['Name', 'Name'],
      amount: ['Dose (mg)', 'Dosis (mg)'],
      interval: ['Interval (h)', 'Abstand (h)'],
      start: ['Start', 'Beginn'],
      days: ['Days', 'Tage'],
    },
  },
} satisfies Words;
