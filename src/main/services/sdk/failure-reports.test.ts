import { afterEach, describe, expect, it, vi } from 'vitest';
import {
  buildSyncPassFailureReport,
  type ErrorReport,
  flushUnsentParkedReport,
  noteParked,
  setUnsentParkedReportSink,
  UNSENT_REPORT_WINDOW_MS,
} from './failure-reports';

describe('the report of a failed pass', () => {
  it('groups tables by reason and leaves out connectivity and missing routes', () => {
    const fault = { kind: 'server_fault', message: 'boom' } as const;
    const report = buildSyncPassFailureReport('background', [
      { table: 'tasks', ...fault },
      { table: 'pantry_items', kind: 'route_missing', message: 'status 404' },
      { table: 'phases', ...fault },
      { table: 'habits', kind: 'transport', message: 'fetch failed' },
      { table: 'epics', kind: 'other', message: 'boom' },
    ]);
    expect(report?.extra).toEqual({
      context: 'background',
      failedTableCount: 3,
      failedTables: ['tasks', 'phases', 'epics'],
      reasons: [
        { ...fault, tables: ['tasks', 'phases'] },
        { kind: 'other', message: 'boom', tables: ['epics'] },
      ],
    });
  });

  it("isn't sent when nothing else failed", () => {
    expect(
      buildSyncPassFailureReport('background', [
        { table: 'habits', kind: 'transport', message: 'fetch failed' },
      ]),
    ).toBeNull();
  });
});

describe('parked changes', () => {
  afterEach(() => {
    flushUnsentParkedReport();
    setUnsentParkedReportSink(null);
    vi.useRealTimers();
  });

  it('go out in one report for each window', () => {
    vi.useFakeTimers();
    const sent: ErrorReport[] = [];
    setUnsentParkedReportSink((report) => sent.push(report));
    const park = (table: string, attempts: number) =>
      noteParked({ table, operation: 'update', code: 'unconfirmed', attempts });

    for (let table = 0; table < 12; table++) park(`table_${table}`, table);
    vi.advanceTimersByTime(UNSENT_REPORT_WINDOW_MS);
    expect(sent).toHaveLength(1);
    expect(sent[0]?.extra).toMatchObject({
      parkedCount: 12,
      codes: { unconfirmed: 12 },
      operations: { update: 12 },
      maxAttempts: 11,
    });
    expect(sent[0]?.extra.tables).toHaveLength(10);

    park('tasks', 1);
    vi.advanceTimersByTime(UNSENT_REPORT_WINDOW_MS - 1);
    expect(sent).toHaveLength(1);
    vi.advanceTimersByTime(1);
    expect(sent).toHaveLength(2);
  });
});
