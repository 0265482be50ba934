/*
 * Holds the English and German texts of the meal schedule: its filter, day headings, exceptions,
 * meal rows and create form. Components reach them by their path, such as
 * "nutrition.mealSchedule.empty", so renaming a key means changing its callers too.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Each pair is English first, then German, and placeholders such as {{count}} must be spelled
 * alike in both. The endings _one and _other are plural forms that i18next picks by count: callers
 * ask for "mealCount", and 1 gives "1 meal", 3 gives "3 meals". The keys under "filter" must match
 * the values of SCHEDULE_FILTERS, since the panel builds those paths from them. "satisfies" checks
 * the shape without widening the type of the keys.
 */
export const words = {
  nutrition: {
    mealSchedule: {
      filterLabel: ['Days shown', 'Angezeigte Tage'],
      filter: {
        upcoming: ['Upcoming', 'Kommende'],
        past: ['Past', 'Vergangene'],
        all: ['All', 'Alle'],
      },
      empty: [
        'No meals are scheduled on these days',
        'An diesen Tagen sind keine Mahlzeiten geplant',
      ],
      today: ['Today', 'Heute'],
      tomorrow: ['Tomorrow', 'Morgen'],
      mealCount_one: ['{{count}} meal', '{{count}} Mahlzeit'],
      mealCount_other: ['{{count}} meals', '{{count}} Mahlzeiten'],
      skippedOverride: ['Day skipped', 'Tag ausgelassen'],
      replacedOverride: ['Day replaced', 'Tag ersetzt'],
      closeOverrideEditor: ['Close the day exception', 'Tagesausnahme schließen'],
      editOverride: ['Edit the day exception', 'Tagesausnahme bearbeiten'],
      skipReplaceDay: ['Skip or replace this day', 'Diesen Tag auslassen oder ersetzen'],
      completedByClient: ['The client ate this meal', 'Der Klient hat diese Mahlzeit gegessen'],
      skippedByClient: [
        'The client skipped this meal',
        'Der Klient hat diese Mahlzeit ausgelassen',
      ],
      notCompleted: ['Not logged', 'Nicht eingetragen'],
      skipped: ['Skipped', 'Ausgelassen'],
      servings: ['{{count}} servings', '{{count}} Portionen'],
      reminderEnabled: ['The client is reminded', 'Der Klient wird erinnert'],
      deleteTitle: ['Delete scheduled meal', 'Geplante Mahlzeit löschen'],
      deleteMessage: [
        'A recurring meal is deleted on all its days.',
        'Eine wiederkehrende Mahlzeit wird an allen Tagen gelöscht.',
      ],
      create: ['Schedule meal', 'Mahlzeit planen'],
      form: {
        name: ['Name (optional)', 'Name (optional)'],
        mealType: ['Meal', 'Mahlzeit'],
        date: ['Date', 'Datum'],
        time: ['Time', 'Uhrzeit'],
        servings: ['Servings', 'Portionen'],
        reminder: ['Remind the client', 'Klienten erinnern'],
        dateInvalid: ['Enter a valid date.', 'Gib ein gültiges Datum ein.'],
        timeNeeded: ['A reminder needs a time.', 'Eine Erinnerung braucht eine Uhrzeit.'],
      },
    },
  },
} satisfies Words;
