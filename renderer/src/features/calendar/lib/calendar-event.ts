import type { ClientPanelId } from '@/lib/client-panels';
import type { IconName } from '@/styles/icon-names';

const PURPLE = { ink: 'text-purple-ink', tint: 'bg-purple/15' };
const NEUTRAL = { ink: 'text-foreground-subtle', tint: 'bg-surface-2' };
const ACCENT = { ink: 'text-accent-ink', tint: 'bg-accent-surface' };
const SUCCESS = { ink: 'text-success-ink', tint: 'bg-success-surface' };

/** In the order of the legend, the agenda and the chips of a day. `panel` owns the data. */
export const CATEGORIES = {
  workout: { ...ACCENT, icon: 'dumbbell', panel: 'workoutSessions' },
  override: { ...NEUTRAL, icon: 'calendar-minus', panel: null },
  nutrition: { ...SUCCESS, icon: 'cutlery-crossed', panel: 'nutritionDiary' },
  supplement: {
    ink: 'text-warning-ink',
    tint: 'bg-warning-surface',
    icon: 'flask',
    panel: 'supplementHistory',
  },
  survey: { ...PURPLE, icon: 'clipboard', panel: 'surveys' },
  phase: { ...ACCENT, icon: 'calendar-clock', panel: 'phases' },
  note: { ...NEUTRAL, icon: 'file', panel: 'notes' },
  habit: { ...SUCCESS, icon: 'check-circle', panel: 'habits' },
  metric: { ...PURPLE, icon: 'chart-line', panel: 'progress' },
} as const satisfies Record<
  string,
  { ink: string; tint: string; icon: IconName; panel: ClientPanelId | null }
>;

export type CalendarEventCategory = keyof typeof CATEGORIES;

export const LEGEND_CATEGORIES = Object.keys(CATEGORIES) as readonly CalendarEventCategory[];

export interface DetailLine {
  readonly label: string;
  readonly value: string;
}

export interface DetailItem {
  readonly id: string;
  readonly title: string;
  readonly meta?: string;
  readonly status?: string | null;
}

/**
 * How one scheduled unit went. Only an override excuses. Plans go on without a contract, but what they ask
 * for then isn't due.
 */
export type DayOutcome = 'hit' | 'miss' | 'pending' | 'excused' | 'unasked';

export interface CalendarEvent {
  readonly id: string;
  readonly category: CalendarEventCategory;
  /** A fact merged with its plan is `actual`, and has a comparison. */
  readonly source: 'plan' | 'actual';
  readonly dayKey: string;
  readonly title: string;
  readonly subtitle?: string;
  /** `HH:MM`. */
  readonly time?: string;
  readonly status?: string;
  readonly comparison?: {
    readonly actual: number;
    readonly planned: number;
    readonly isMet: boolean;
  };
  /** A workout that only a watch recorded: it has no page, and can't be moved. */
  readonly isRecording?: boolean;
  /** The row behind the chip. */
  readonly entityId: string;
  /** Of a check-in: its answers. */
  readonly responseId?: string | null | undefined;
  /** Of a day's exception: whose plan it changes. */
  readonly feature?: string | null;
  /** Of a planned workout: the replacement on a day that has one. */
  readonly occurrenceWorkoutId?: string;
  /** Formatted on demand: a month has thousands of them, and only one day's are shown. */
  readonly lines?: () => readonly DetailLine[];
  readonly items?: () => readonly DetailItem[];
  /** What the chip says about its day; nothing for a fact that nobody planned. */
  readonly outcomes?: readonly DayOutcome[];
}

export type CalendarDayTone = 'good' | 'partial' | 'missed' | 'excused';

export function dayToneFrom(outcomes: readonly DayOutcome[]): CalendarDayTone | null {
  if (outcomes.includes('miss')) return outcomes.includes('hit') ? 'partial' : 'missed';
  if (outcomes.includes('hit')) return 'good';
  return outcomes.includes('excused') ? 'excused' : null;
}

export const isLoggedSession = ({ category, source, isRecording }: CalendarEvent): boolean =>
  category === 'workout' && source === 'actual' && !isRecording;

/** Didn't take place: an exception left it out, or the appointment was cancelled. */
export const isCalledOff = ({ status }: CalendarEvent): boolean =>
  status === 'skipped' || status === 'cancelled';

export const isEditableOccurrence = (event: CalendarEvent, today: string): boolean =>
  event.category === 'workout' &&
  event.source === 'plan' &&
  event.dayKey >= today &&
  event.status !== 'skipped';
