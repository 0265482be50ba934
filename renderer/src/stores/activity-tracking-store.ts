import { type FeatureArea, MAX_SPAN_SECONDS, type StaffTimeEvent } from '@shared/usage/staff-time';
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
}

interface ActivityTrackingState {
  /** Rolling totals by client and area. */
  readonly entries: Readonly<Record<string, ActivityEntry>>;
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

const EMPTY = { entries: {}, active: null, pendingEvents: [] };

const keyOf = ({ clientId, area }: Place) => `${clientId ?? '__none__'}::${area}`;
const secondsSince = (time: number) => Math.max(0, Math.floor((Date.now() - time) / 1000));

/** Cut into pieces that the server takes, each beginning where the one before ends. */
function spansOf({ clientId, area, startedAt }: Timer): StaffTimeEvent[] {
  const seconds = secondsSince(startedAt);
  return Array.from({ length: Math.ceil(seconds / MAX_SPAN_SECONDS) }, (_, piece) => ({
    feature_area: area,
    client_id: clientId,
    started_at: new Date(startedAt + piece * MAX_SPAN_SECONDS * 1000).toISOString(),
    duration_seconds: Math.min(MAX_SPAN_SECONDS, seconds - piece * MAX_SPAN_SECONDS),
  }));
}

const activityTracking: StateCreator<ActivityTrackingState> = (set, get) => ({
  ...EMPTY,
  startTimer(clientId, area) {
    get().stopTimer();
    const { entries } = get();
    const now = Date.now();
    const key = keyOf({ clientId, area });
    const entry = { clientId, area, seconds: entries[key]?.seconds ?? 0, lastTick: now };
    set({ active: { clientId, area, startedAt: now }, entries: { ...entries, [key]: entry } });
  },
  stopTimer() {
    const { active, pendingEvents, tick } = get();
    if (!active) return;
    tick();
    set({ active: null, pendingEvents: [...pendingEvents, ...spansOf(active)] });
  },
  tick() {
    const { active, entries } = get();
    const entry = active && entries[keyOf(active)];
    if (!entry) return;
    const seconds = entry.seconds + secondsSince(entry.lastTick);
    set({ entries: { ...entries, [keyOf(entry)]: { ...entry, seconds, lastTick: Date.now() } } });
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
