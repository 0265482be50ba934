/** What the trainer's screens show must be what the client's phone does. */
import { dateOnly, eachDay } from '@shared/days/civil-day';
import { isPastRow } from '@shared/days/past-rows';
import { isWaiting } from '@shared/nutrition/waiting-plan';
import type { TableName } from '@shared/sdk/schema/tables';
import type { CalendarEventCategory } from '@/features/calendar/lib/calendar-event';
import type { ClientLife } from './client-life';
import { PHONE_PAGES, type PhonePage } from './client-phone';
import { kcalInCalendar, type Screens } from './client-screens';

const DAYS_AHEAD = 14;

const inCalendar = ({ calendar }: Screens, category: CalendarEventCategory, day: string) =>
  (calendar.get(day)?.events ?? []).filter(
    ({ category: own, outcomes }) =>
      own === category && outcomes?.length && !outcomes.includes('excused'),
  );

const titles = (category: CalendarEventCategory) => (screens: Screens, day: string) =>
  inCalendar(screens, category, day).map(({ title }) => title);

const listed =
  (table: TableName & ('workouts' | 'supplement_plan_items' | 'habits')) =>
  (_: Screens, __: string, life: ClientLife) =>
    life
      .rows(table)
      .filter((row) => !isPastRow(row))
      .map(({ name }) => name ?? '');

const SCREENS: Readonly<
  Record<PhonePage, (screens: Screens, day: string, life: ClientLife) => readonly string[]>
> = {
  'to train': titles('workout'),
  'to eat': (screens, day) => {
    const kcal = kcalInCalendar(screens, day);
    return kcal === null ? [] : [`${kcal} kcal`];
  },
  'to take': (screens, day) =>
    inCalendar(screens, 'supplement', day).flatMap((event) =>
      (event.items?.() ?? []).map(({ title, meta }) => `${title} ${meta ?? ''}`.trim()),
    ),
  'to tick': titles('habit'),
  'to answer': titles('survey'),
  'all workouts': listed('workouts'),
  'all supplements': listed('supplement_plan_items'),
  'all habits': listed('habits'),
};

const text = (names: readonly string[]) => [...names].sort().join(', ') || 'nothing';

/** For today and the coming two weeks. */
export function phoneFaults(life: ClientLife, screens: Screens) {
  // Whoever is still being prepared has no phone that shows any of it.
  if (life.terms.length === 0) return [];
  // The phone learns of a plan that is prepared ahead on its first day.
  const nextMeals = life
    .rows('nutrition_plans')
    .flatMap((plan) => (isWaiting(plan) ? (dateOnly(plan.start_date) ?? []) : []))
    .sort()[0];
  const pages = Object.keys(PHONE_PAGES) as PhonePage[];
  return pages.map((page): [string, string[]] => [
    `${page} on the phone`,
    eachDay(life.today, life.day(DAYS_AHEAD)).flatMap((day) => {
      if (page === 'to eat' && nextMeals && nextMeals <= day) return [];
      // A habit can be ticked on a day off, and isn't missed then.
      if (page === 'to tick' && life.excused.has(day)) return [];
      const shown = PHONE_PAGES[page]((table) => life.rows(table), day);
      const [phone, screen] = [text(shown), text(SCREENS[page](screens, day, life))];
      if (page.startsWith('to ') && new Set(shown).size < shown.length)
        return `${day}: it stands there twice: ${phone}`;
      return phone === screen ? [] : `${day}: the phone shows ${phone}, the screens ${screen}`;
    }),
  ]);
}
