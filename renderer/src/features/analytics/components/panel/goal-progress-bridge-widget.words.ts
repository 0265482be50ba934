/*
 * Holds the English and German texts of the goal progress widget, each as a pair with English
 * first. The widget builds most of its keys at run time from a summary label or a flag type, so a
 * search for the full key won't find where it is used.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The names in double braces must match the values that the widget passes: current, target, day
 * and count. The endings _one and _other are the plural forms that i18next picks by count. The key
 * no-entries is no flag type of its own; the badge chooses it when the day count is null.
 */
export const words = {
  analytics: {
    goalBridge: {
      emptyTitle: ['No goals to follow', 'Keine Ziele zum Verfolgen'],
      emptyDesc: [
        'The client’s goals appear here with their measured progress.',
        'Hier erscheinen die Ziele des Klienten mit ihrem gemessenen Fortschritt.',
      ],
      summaryTotalGoals: ['in all', 'insgesamt'],
      summaryLinked: ['linked', 'verknüpft'],
      summaryOnTrack: ['with a good trend', 'mit gutem Trend'],
      summaryOffPace: ['with a weak trend', 'mit schwachem Trend'],
      summaryNoRecentData: ['without recent data', 'ohne aktuelle Daten'],
      summaryManualOnly: ['tracked by hand', 'von Hand geführt'],
      values: ['{{current}} now, target {{target}}', 'Aktuell {{current}}, Ziel {{target}}'],
      deadline: ['due {{day}}', 'fällig am {{day}}'],
      locked: ['The client does not share these values', 'Der Klient teilt diese Werte nicht'],
      flags: {
        'on-track': ['Trend reaches the target', 'Trend erreicht das Ziel'],
        'goal-exceeded': ['Target reached', 'Zielwert erreicht'],
        'off-pace': ['Trend misses the target', 'Trend verfehlt das Ziel'],
        'no-entries': ['No recent entries', 'Keine aktuellen Einträge'],
        'no-recent-data_one': ['No entry for {{count}} day', 'Seit {{count}} Tag kein Eintrag'],
        'no-recent-data_other': [
          'No entry for {{count}} days',
          'Seit {{count}} Tagen kein Eintrag',
        ],
        'no-linked-metrics': ['No linked metric', 'Kein Messwert verknüpft'],
        'manual-only': ['Tracked by hand', 'Von Hand geführt'],
      },
    },
  },
} satisfies Words;
