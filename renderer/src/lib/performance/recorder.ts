/*
 * Collects timings of a page in a small buffer and hands them over in batches. Samples come from
 * screen changes, from observed long tasks and from heartbeats that fire too late. Long tasks and
 * late heartbeats wait for the next send, while a finished navigation sends at once. Each change
 * of visibility drops a running navigation and starts a new heartbeat period, so that hidden time
 * isn't measured. After `dispose` the two public reporting methods do nothing.
 */
import { isOneOf } from '@shared/core/guards';
import { type Release, releaseAll } from '@shared/core/release';
import { MAX_PAGE_DURATION_MS, MAX_PAGE_SAMPLES, within } from '@shared/performance/limits';
import type {
  DesktopRendererPerformanceBatch,
  PerformanceSample,
} from '@shared/performance/timing';
import { DESKTOP_USAGE_SCREENS, type UsageScreen } from '@shared/usage/screens';

export const RENDERER_HEARTBEAT_MS = 15_000;
const LATE_FROM_MS = 100;

/** The recorder's only contact with its page. */
export interface RendererPerformanceEnvironment {
  now(): number;
  visible(): boolean;
  send(batch: DesktopRendererPerformanceBatch): void;
  interval(callback: () => void, ms: number): Release;
  frame(callback: () => void): Release;
  observeLongTasks(callback: (durations: readonly number[]) => void): Release;
  onVisibilityChange(callback: () => void): Release;
}

/** Measures how soon a screen appears and what blocks the page. It sends only screen names. */
export class RendererPerformanceRecorder {
  #samples: PerformanceSample[] = [];
  #screen: UsageScreen = 'other';
  #navigationStart: number | undefined;
  #cancelFrame: Release | undefined;
  #nextHeartbeat = 0;
  #wasVisible = false;
  /**
   * Null once disposed, which is also how the public methods know that they must no longer act.
   */
  #release: Release | null;

  constructor(private readonly page: RendererPerformanceEnvironment) {
    this.#release = releaseAll([
      page.interval(() => this.#onInterval(), RENDERER_HEARTBEAT_MS),
      page.observeLongTasks((durations) => {
        if (page.visible()) for (const ms of durations) this.#add('ui.longtask', ms, 'longtask');
      }),
      // Reported immediately: the slowed timers of a hidden page must not count as a hang.
      page.onVisibilityChange(() => {
        this.#forgetNavigation();
        this.#beat();
      }),
    ]);
    this.#beat();
  }

  beginNavigation(): void {
    if (!this.#release || !this.page.visible()) return;
    this.#forgetNavigation();
    this.#navigationStart = this.page.now();
  }

  screenCommitted(screen: string): void {
    // An unlisted name is ignored altogether: a navigation that has begun keeps running until a
    // listed screen commits.
    if (!this.#release || !isOneOf(DESKTOP_USAGE_SCREENS, screen)) return;
    const { page } = this;
    const phase = this.#navigationStart === undefined ? 'mount' : 'commit';
    // Read before `#forgetNavigation` below clears it. A navigation begun at 1000 whose second
    // frame comes at 1180 yields 180 ms with the phase "commit"; without a beginning the time
    // counts from here, as "mount".
    const start = this.#navigationStart ?? page.now();
    // Set even on a hidden page, so that the next heartbeat names the right screen.
    this.#screen = screen;
    this.#forgetNavigation();
    if (!page.visible()) return;
    // The first frame's callback runs before its paint; by the second the screen is seen.
    this.#cancelFrame = page.frame(() => {
      // Replaces the handle of the frame that has just run, so that cancelling reaches the one
      // still waiting.
      this.#cancelFrame = page.frame(() => {
        if (!page.visible()) return;
        this.#add('ui.navigation', page.now() - start, phase);
        this.#send(false);
      });
    });
  }

  dispose(): void {
    this.#forgetNavigation();
    this.#release?.();
    this.#release = null;
    this.#samples = [];
  }

  #forgetNavigation(): void {
    this.#cancelFrame?.();
    this.#cancelFrame = undefined;
    this.#navigationStart = undefined;
  }

  #onInterval(): void {
    // With a heartbeat due at 15000, a tick at 15300 is 300 ms late and becomes a sample; one at
    // 15099 does not.
    const lateness = this.page.now() - this.#nextHeartbeat;
    if (this.#wasVisible && this.page.visible() && lateness >= LATE_FROM_MS)
      this.#add('ui.longtask', lateness, 'heartbeat');
    this.#beat();
  }

  #beat(): void {
    // Counted from now, not from the last due time, so one delay isn't reported again. After a
    // beat between two ticks the next tick comes early: shown again at 10 s, the page expects 25
    // s, and the tick at 15 s has a lateness of minus 10 s, which adds nothing.
    this.#nextHeartbeat = this.page.now() + RENDERER_HEARTBEAT_MS;
    this.#wasVisible = this.page.visible();
    this.#send(true);
  }

  /**
   * A full buffer keeps its oldest samples and drops new ones until the next send empties it.
   */
  #add(operation: PerformanceSample['operation'], durationMs: number, phase: string): void {
    if (within(durationMs, MAX_PAGE_DURATION_MS) && this.#samples.length < MAX_PAGE_SAMPLES)
      this.#samples.push({ operation, durationMs, metadata: { screen: this.#screen, phase } });
  }

  #send(heartbeat: boolean): void {
    // Emptied before sending: if that throws, these samples are lost rather than sent twice, and
    // the buffer can't stay full.
    const samples = this.#samples.splice(0);
    try {
      const visible = this.page.visible();
      this.page.send({ version: 1, visible, heartbeat, samples, screen: this.#screen });
    } catch {
      // Telemetry never interrupts the page.
    }
  }
}
