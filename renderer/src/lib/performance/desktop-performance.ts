/** The page's one recorder. It exists only once the main process has said that telemetry runs. */
import type { Release } from '@shared/core/release';
import type { UsageScreen } from '@shared/usage/screens';
import { pageEnvironment } from './page-environment';
import { RendererPerformanceRecorder } from './recorder';

interface Setup {
  readonly run: () => Release;
  cleanUp?: Release;
}

const setups = new Set<Setup>();
let recorder: RendererPerformanceRecorder | null = null;
let lastScreen: UsageScreen | undefined;
let generation = 0;

function endSetup(setup: Setup): void {
  setup.cleanUp?.();
  setup.cleanUp = undefined;
}

function stop(): void {
  generation += 1;
  recorder?.dispose();
  recorder = null;
  setups.forEach(endSetup);
}

export function installDesktopPerformance(): Release {
  stop();
  const installed = generation;
  const start = async () => {
    const enabled = await window.desktopApi?.desktopPerformanceGetEnabled();
    if (enabled !== true || generation !== installed) return;
    recorder = new RendererPerformanceRecorder(pageEnvironment);
    for (const setup of setups) setup.cleanUp = setup.run();
    if (lastScreen) recorder.screenCommitted(lastScreen);
  };
  start().catch(() => undefined);
  return () => {
    if (generation === installed) stop();
  };
}

/** Runs `run` while performance diagnostics are on, and its clean-up when they end. */
export function onDesktopPerformanceEnabled(run: () => Release): Release {
  const setup: Setup = { run, cleanUp: recorder ? run() : undefined };
  setups.add(setup);
  return () => {
    endSetup(setup);
    setups.delete(setup);
  };
}

/** The window's navigation state is about to change; its new screen has not rendered yet. */
export const beginDesktopNavigation = (): void => recorder?.beginNavigation();

export function desktopScreenCommitted(screen: UsageScreen): void {
  lastScreen = screen;
  recorder?.screenCommitted(screen);
}
