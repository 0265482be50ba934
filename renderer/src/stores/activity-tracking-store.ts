import type { FeatureArea } from '@shared/analytics/trainer-reports';
import { MAX_SPAN_SECONDS, type StaffTimeEvent } from '@shared/usage/staff-time';
import { create, type StateCreator } from 'zustand';
import { persist } from 'zustand/middleware';
import { getWindowMode } from '@/lib/tabs/window-mode';
import { onAccountReset } from './account-reset';

interface Place {
  readonly clientId: string | null;
  readonly area: FeatureArea;
}

interface ActivityEntry extends Place {
  readonly seconds: number;
  /** Up to when `seconds` is counted. */
  readonly lastTick: number;
}

interface Timer extends Place {
  readonly startedAt: number;
  /** The last tick, if there was one: a window that then falls silent is on a machine that sleeps. */
  readonly awakeAt: number | null;
}

/** Rolling totals by client and area. */
type Entries = Readonly<Record<string, ActivityEntry>>;

interface ActivityTrackingState {
  readonly entries: Entries;
  readonly active: Timer | null;
  /** Finished spans that the main process doesn't have yet, oldest first. */
  readonly pendingEvents: readonly StaffTimeEvent[];
  startTimer(clientId: string | null, area: FeatureArea): void;
  stopTimer(): void;
  tick(): void;
  /** By client (the empty text for none) and area. */
  getTrackedMinutes(): Record<string, Partial<Record<FeatureArea, number>>>;
  drainPending(): readonly StaffTimeEvent[];
  putBack(spans: readonly StaffTimeEvent[]): void;
  reset(): void;
}

/** Windows tick twice a minute, those in the background once. */
const LONGEST_SILENCE_MS = 150_000;

const EMPTY = { entries: {}, active: null, pendingEvents: [] };

const keyOf = ({ clientId, area }: Place) => `${clientId ?? '__none__'}::${area}`;
const secondsBetween = (from: number, to: number) => Math.max(0, Math.floor((to - from) / 1000));

/** Up to when somebody can have worked. The system tells of its sleep only after waking. */
function endOf({ awakeAt }: Timer): number {
  const now = Date.now();
  return awakeAt !== null && now - awakeAt > LONGEST_SILENCE_MS ? awakeAt : now;
}

/** Cut into pieces that the server takes, each beginning where the one before ends. */
function spansOf(timer: Timer): StaffTimeEvent[] {
  const { clientId, area, startedAt } = timer;
  const seconds = secondsBetween(startedAt, endOf(timer));
  return Array.from({ length: Math.ceil(seconds / MAX_SPAN_SECONDS) }, (_, piece) => ({
    feature_area: area,
    client_id: clientId,
    started_at: new Date(startedAt + piece * MAX_SPAN_SECONDS * 1000).toISOString(),
    duration_seconds: Math.min(MAX_SPAN_SECONDS, seconds - piece * MAX_SPAN_SECONDS),
  }));
}

function withTimeOf(timer: Timer, entries: Entries): Entries {
  const key = keyOf(timer);
  const entry = entries[key];
  if (!entry) return entries;
  const end = endOf(timer);
  const seconds = entry.seconds + secondsBetween(entry.lastTick, end);
  return { ...entries, [key]: { ...entry, seconds, lastTick: end } };
}

const activityTracking: StateCreator<ActivityTrackingState> = (set, get) => ({
  ...EMPTY,
  startTimer(clientId, area) {
    get().stopTimer();
    const { entries } = get();
    const now = Date.now();
    const key = keyOf({ clientId, area });
    const entry = { clientId, area, seconds: entries[key]?.seconds ?? 0, lastTick: now };
    set({
      active: { clientId, area, startedAt: now, awakeAt: null },
      entries: { ...entries, [key]: entry },
    });
  },
  stopTimer() {
    const { active, pendingEvents, entries } = get();
    if (!active) return;
    set({
      active: null,
      entries: withTimeOf(active, entries),
      pendingEvents: [...pendingEvents, ...spansOf(active)],
    });
  },
  tick() {
    const { active, entries, stopTimer } = get();
    if (!active) return;
    const now = Date.now();
    if (endOf(active) < now) stopTimer();
    else set({ active: { ...active, awakeAt: now }, entries: withTimeOf(active, entries) });
  },
  getTrackedMinutes() {
    const minutes: ReturnType<ActivityTrackingState['getTrackedMinutes']> = {};
    for (const { clientId, area, seconds } of Object.values(get().entries))
      minutes[clientId ?? ''] = { ...minutes[clientId ?? ''], [area]: seconds / 60 };
    return minutes;
  },
  drainPending() {
    const { pendingEvents } = get();
    if (pendingEvents.length > 0) set({ pendingEvents: [] });
    return pendingEvents;
  },
  putBack: (spans) => set({ pendingEvents: [...spans, ...get().pendingEvents] }),
  reset: () => set(EMPTY),
});

/** All windows share one storage: a popped-out one would restore and send the same spans again. */
export const useActivityTrackingStore = getWindowMode().isDetached
  ? create(activityTracking)
  : create<ActivityTrackingState>()(
      persist(activityTracking, {
        name: 'quorvandel-activity-tracking',
        partialize: ({ entries, pendingEvents }) => ({ entries, pendingEvents }),
      }),
    );

onAccountReset(() => useActivityTrackingStore.getState().reset());
