/*
 * Starts error reporting first and performance telemetry second, because the second depends on the
 * outcome of the first: it helps decide whether telemetry is enabled and whether incidents are
 * passed on as reports. Both use the current desktop, which has to be installed before. From then
 * on the desktop's power and quit events pause, resume, flush and stop the measuring.
 */
import { availableParallelism } from 'node:os';
import { join } from 'node:path';
import { desktop } from './platform/current';
import { registerPerformanceChannels } from './services/ipc/telemetry/performance-channels';
import {
  desktopPerformanceAllowed,
  flushDesktopPerformance,
  pauseDesktopPerformance,
  resumeDesktopPerformance,
  startDesktopPerformance,
  stopDesktopPerformance,
} from './services/performance/desktop-performance';
import {
  flushErrorReports,
  reportIncident,
  reportMessage,
  startErrorReporting,
} from './services/performance/error-reports/reporting';
import { createProcessResourceSampler } from './services/performance/samplers';
import { watchdogThread } from './services/performance/watchdog/link';
import type { Incident } from './services/performance/watchdog/protocol';
import { setUnsentParkedReportSink } from './services/sdk/failure-reports';

function bootDesktopPerformance(
  technicalReporting: boolean,
  onIncident?: (incident: Incident) => void,
): void {
  const { app, power, resources } = desktop();
  const override = process.env.QUORVANDEL_PERFORMANCE_DIAGNOSTICS;
  // Counted once and handed to both the telemetry and the process sampler, so they reckon with the
  // same number.
  const logicalProcessors = availableParallelism();
  startDesktopPerformance({
    enabled: desktopPerformanceAllowed(app.packaged, technicalReporting, override),
    directory: join(app.userData, 'performance'),
    spawnWatchdog: watchdogThread(join(app.paths.root, 'out/main/watchdog.js')),
    logicalProcessors,
    sampleProcesses: createProcessResourceSampler(() => resources.processes(), logicalProcessors),
    sampleSystemMemory: () => resources.memory(),
    onIncident,
  });
  registerPerformanceChannels();
  power.on('suspend', pauseDesktopPerformance);
  power.on('resume', resumeDesktopPerformance);
  app.onQuit(stopDesktopPerformance);
}

/** Starts error reports and performance telemetry, as far as this build has them. */
export function installDiagnostics(): void {
  const { app } = desktop();
  const isReporting = startErrorReporting(app);
  // Without error reporting no sink is set, as there would be nowhere to pass these reports.
  if (isReporting)
    setUnsentParkedReportSink(({ message, ...rest }) => reportMessage(message, rest));
  bootDesktopPerformance(isReporting, isReporting ? reportIncident : undefined);
  // The error reports are flushed only after the performance data, and the returned promise covers
  // both.
  app.onQuitRequest(() => flushDesktopPerformance().then(flushErrorReports));
}
