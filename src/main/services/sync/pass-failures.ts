/*
 * Collects table errors while a sync pass runs, then turns them into telemetry messages when the
 * pass ends. Errors noted since the last report are handed over together, while the outage gate
 * lives on across passes, so that a lasting loss of connection can be told from a brief one.
 */
import { failureText } from '@shared/core/failure-text';
import { reportMessage } from '../performance/telemetry';
import {
  buildConnectivityOutageReport,
  buildSyncPassFailureReport,
  isConnectivityFailure,
  type SyncTableFailure,
} from '../sdk/failure-reports';
import { classifySyncFailure } from '../sdk/offline/server/failures';
import { EscalationGate } from './escalation-gate';

const OUTAGE = { minFailures: 3, minDurationMs: 15 * 60_000 };

/** Gathers the failed tables of one pass into at most two reports. */
export class PassFailures {
  private readonly failures = new Map<string, SyncTableFailure>();
  private readonly connectivityOutage = new EscalationGate(OUTAGE);

  note(table: string, error: unknown): void {
    const message = failureText(error);
    // Keyed by table: a second failure of the same table before the report replaces the first.
    this.failures.set(table, { table, kind: classifySyncFailure(error).kind, message });
  }

  /** `reached`: the pass got a response from the server, so there is no outage. */
  report(context: string, reached: boolean): void {
    // Comes before the early return, so that a pass without failures also ends a run of outages.
    if (reached) this.connectivityOutage.noteSuccess();
    if (this.failures.size === 0) return;
    const failures = [...this.failures.values()];
    this.failures.clear();
    const unreachable = failures.filter(isConnectivityFailure);
    // The gate counts passes, not tables: ten unreachable tables in one pass add one failure.
    if (unreachable.length > 0 && !reached && this.connectivityOutage.noteFailure()) {
      const { failures: failedPasses, durationMinutes } = this.connectivityOutage.snapshot();
      send(
        buildConnectivityOutageReport(context, {
          failedPasses,
          outageMinutes: durationMinutes,
          tables: unreachable.map(({ table }) => table),
        }),
      );
    }
    const report = buildSyncPassFailureReport(context, failures);
    if (report) send(report);
  }
}

type Report = ReturnType<typeof buildConnectivityOutageReport>;

const send = ({ message, level, extra }: Report) =>
  reportMessage(message, { level, tags: { source: 'sdk-sync' }, extra });
