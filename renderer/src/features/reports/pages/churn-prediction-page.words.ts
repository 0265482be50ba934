/*
 * Supplies the English and German wording for the churn report as one constant object. Labels for
 * coded values sit under enums, while page text sits under analytics.churn. Every leaf is a pair
 * with English first and German second, so the position in the array alone decides the language.
 * Sentences are templates: the caller passes in names, values and units, and the lookup fills the
 * double-brace placeholders by name. Nothing is computed here, so the scoring rules and thresholds
 * reach the text only as parameters.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * A placeholder must be spelled alike in both languages and in the caller, or its value stays out
 * of the sentence. With name "No contact", value 14, unit "days", threshold 10 and points 15,
 * code.withThreshold reads "No contact: 14 days (threshold 10), +15". The _one and _other endings
 * are i18next plural forms chosen by count, so callers ask for units.days without the ending;
 * percent and goals have a single form. Both why.above and why.below include their limit, as
 * "from" and "at most" say. Using satisfies checks the shape against Words yet keeps the exact
 * keys in the inferred type.
 */
export const words = {
  enums: {
    churnLevel: {
      critical: ['Very high', 'Sehr hoch'],
      high: ['High', 'Hoch'],
      medium: ['Medium', 'Mittel'],
      low: ['Low', 'Niedrig'],
      insufficient_data: ['Too little data', 'Zu wenig Daten'],
    },
    churnProtection: {
      regular_training: ['Trains regularly', 'Trainiert regelmäßig'],
      goal_reached: ['Reached a goal recently', 'Kürzlich ein Ziel erreicht'],
      recent_contact: ['In contact this week', 'Diese Woche Kontakt'],
      long_tenure: ['Long-standing client', 'Schon lange dabei'],
      renewed: ['Has renewed before', 'Hat schon verlängert'],
    },
  },
  analytics: {
    churn: {
      title: ['Churn risk', 'Abwanderungsrisiko'],
      subtitle: [
        'How likely each client is to leave, and what was observed',
        'Wie wahrscheinlich ein Klient geht, und was beobachtet wurde',
      ],
      refusedTitle: ['You may not see churn predictions', 'Du darfst die Prognosen nicht sehen'],
      refusedDesc: [
        'They are available to the company’s owner only.',
        'Nur der Inhaber des Unternehmens hat Zugriff darauf.',
      ],
      emptyTitle: ['No predictions yet', 'Noch keine Prognosen'],
      emptyDesc: [
        'Clients with an active contract appear here.',
        'Hier erscheinen Klienten mit aktivem Vertrag.',
      ],
      caveat: [
        'The probability is a score from fixed rules, not calibrated against real cancellations',
        'Die Wahrscheinlichkeit folgt festen Regeln und ist nicht an echten Kündigungen geeicht',
      ],
      clients: ['Clients', 'Klienten'],
      level: ['Level', 'Stufe'],
      probability: ['Probability', 'Wahrscheinlichkeit'],
      avgProbability: ['Mean probability', 'Mittlere Wahrscheinlichkeit'],
      confidence: ['Confidence', 'Konfidenz'],
      // The server rates it by its own rules, so it isn't the score of the other pages.
      engagement: ['Engagement (server)', 'Engagement (Server)'],
      riskFactors: ['Risk factors', 'Risikofaktoren'],
      protectiveFactors: ['Protective factors', 'Schutzfaktoren'],
      noneDetected: ['None detected', 'Keine erkannt'],
      scatterTitle: ['Probability against engagement', 'Wahrscheinlichkeit und Engagement'],
      topRiskFactors: ['Top risk factors', 'Häufigste Risikofaktoren'],
      barUnitClients_one: ['client', 'Klient'],
      barUnitClients_other: ['clients', 'Klienten'],
      insufficientNote: [
        'A score needs at least {{floor}} {{unit}} of data.',
        'Ein Wert braucht mindestens {{floor}} {{unit}} mit Daten.',
      ],
      factors: {
        no_activity_days: ['No activity', 'Keine Aktivität'],
        session_drop: ['Fewer sessions', 'Weniger Einheiten'],
        contract_days_left: ['Contract ending', 'Vertrag läuft aus'],
        no_contact_days: ['No contact', 'Kein Kontakt'],
        overdue_goals: ['Overdue goals', 'Überfällige Ziele'],
        no_active_plan: ['No active workout plan', 'Kein aktiver Trainingsplan'],
      },
      units: {
        days_one: ['day', 'Tag'],
        days_other: ['days', 'Tage'],
        percent: ['percent', 'Prozent'],
        goals: ['overdue', 'überfällig'],
      },
      code: {
        flag: ['{{name}}: +{{points}}', '{{name}}: +{{points}}'],
        withThreshold: [
          '{{name}}: {{value}} {{unit}} (threshold {{threshold}}), +{{points}}',
          '{{name}}: {{value}} {{unit}} (Schwelle {{threshold}}), +{{points}}',
        ],
        noThreshold: [
          '{{name}}: {{value}} {{unit}}, +{{points}}',
          '{{name}}: {{value}} {{unit}}, +{{points}}',
        ],
      },
      why: {
        button: ['Why?', 'Warum?'],
        title: ['How the score is made', 'So entsteht der Wert'],
        above: ['from {{at}} {{unit}}: +{{points}}', 'mindestens {{at}} {{unit}}: +{{points}}'],
        below: ['at most {{at}} {{unit}}: +{{points}}', 'höchstens {{at}} {{unit}}: +{{points}}'],
        flag: ['if so: +{{points}}', 'wenn ja: +{{points}}'],
        shape: {
          tiers: ['the highest tier counts', 'die höchste Stufe zählt'],
          flag: ['yes or no', 'ja oder nein'],
        },
        levels: ['Levels', 'Stufen'],
        level: ['{{level}} from {{minScore}}', '{{level}} ab {{minScore}}'],
        cap: [
          'The points are added up, to at most {{cap}}.',
          'Die Punkte werden addiert, bis höchstens {{cap}}.',
        ],
        calibrated: [
          'The score is calibrated against real cancellations.',
          'Der Wert ist an echten Kündigungen geeicht.',
        ],
        uncalibrated: [
          'The score is not calibrated against real cancellations.',
          'Der Wert ist nicht an echten Kündigungen geeicht.',
        ],
      },
    },
  },
} satisfies Words;
