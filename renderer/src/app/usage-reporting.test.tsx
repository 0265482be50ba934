/*
 * Runs the usage hooks against a stubbed bridge and checks which signals leave the page, and in
 * what order. The stub collects valid signals in `sent`, which `story` shortens to one word each
 * for comparison. Navigation timings travel through a separate bridge call and are gathered in
 * batches by their own test. Several tests also check that names or ids of clients and plans stay
 * out of what is sent.
 */
import type { DesktopRendererPerformanceBatch } from '@shared/performance/timing';
import { type UsageSignal, validUsageSignal } from '@shared/usage/signals';
import { act, renderHook, waitFor } from '@testing-library/react';
import { beforeEach, expect, it, onTestFinished } from 'vitest';
import { usePlanEditorUsage } from '@/hooks/use-plan-editor-usage';
import { useUsageFlow } from '@/hooks/use-usage-flow';
import { useUsageOverlay } from '@/hooks/use-usage-overlay';
import { clientTab } from '@/lib/tabs/tab-requests';
import { TAB_TYPES } from '@/lib/tabs/tab-types';
import { installDesktopPerformance } from '@/lib/telemetry';
import { measureSave, reportPlanAssigned } from '@/lib/usage/plan-editor-usage';
import { usageScreenForTab } from '@/lib/usage/tab-screens';
import { useAuthStore } from '@/stores/auth-store';
import { useClientDetailUiStore } from '@/stores/client-detail-ui-store';
import { openTab } from '@/stores/layout-store';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { useUsageScreenReporter } from './use-usage-screen-reporter';

let sent: UsageSignal[];
signedIn();
beforeEach(() => {
  sent = [];
  // Refuses every signal, as a main process in trouble would: no caller may notice.
  const productUsageSignal = async (signal: unknown) => {
    // An invalid signal is left out, so it shows up as a gap in the expected story.
    if (validUsageSignal(signal)) sent.push(signal);
    throw new Error('Refused');
  };
  stubBridge({ productUsageSignal });
});

const story = () =>
  sent.map((signal) => {
    if (signal.kind === 'screen') return signal.screen;
    // The end of a flow is told by its result, so a flow's name stands for its start.
    return signal.kind === 'flow_end' ? signal.result : signal.name;
  });

it('has a screen for every tab type, and "other" for one of another build', () => {
  // The made-up type proves that the filter can find something. A real type without a screen would
  // join the list and fail the test.
  expect([...TAB_TYPES, 'removed'].filter((type) => usageScreenForTab(type) === 'other')).toEqual([
    'removed',
  ]);
});

it('reports the topmost overlay, else the section of the active tab', () => {
  renderHook(() => useUsageScreenReporter(undefined));
  act(() => openTab(clientTab('anna', 'Anna')));
  // The tour stays open while the palette comes and goes above it, so closing the palette reports
  // `coach_tour` a second time.
  const tour = renderHook(() => useUsageOverlay('coach_tour', true));
  renderHook(() => useUsageOverlay('command_palette', true)).unmount();
  // Changed beneath the open tour, so the new section is reported only once the tour has gone.
  act(() => useClientDetailUiStore.getState().selectSection('anna', 'history'));
  tour.unmount();
  expect(story()).toEqual([
    'home',
    'client_detail_overview',
    'coach_tour',
    'command_palette',
    'coach_tour',
    'client_detail_history',
  ]);
});

it('times each change of tab or section, also between two tabs of one screen', async () => {
  const batches: DesktopRendererPerformanceBatch[] = [];
  stubBridge({
    desktopPerformanceGetEnabled: async () => true,
    desktopPerformanceSignal: (batch: DesktopRendererPerformanceBatch) => batches.push(batch),
  });
  const timings = () =>
    batches
      .flatMap(({ samples }) => samples)
      .filter(({ operation }) => operation === 'ui.navigation')
      .map(({ metadata }) => `${metadata.phase} ${metadata.screen}`);
  // Waits for the timing of one change before the next begins, so a missing one fails here and not
  // in the final list.
  async function navigate(change: () => void) {
    const before = timings().length;
    act(change);
    await waitFor(() => expect(timings()).toHaveLength(before + 1));
  }

  openTab(clientTab('berta', 'Berta'));
  renderHook(() => useUsageScreenReporter(undefined));
  // No tab changes here: installing the measurement by itself brings the `mount` timing of the
  // page already open. The function it returns undoes it after the test.
  await navigate(() => onTestFinished(installDesktopPerformance()));
  await navigate(() => {
    // From Berta to Carla the screen remains `client_detail_overview`, yet a `commit` must be
    // timed.
    openTab(clientTab('carla', 'Carla'));
  });
  await navigate(() => useClientDetailUiStore.getState().selectSection('carla', 'history'));

  expect(timings()).toEqual([
    'mount client_detail_overview',
    'commit client_detail_overview',
    'commit client_detail_history',
  ]);
  expect(JSON.stringify(batches)).not.toMatch(/berta|carla/i);
});

// The words come in pairs, a flow's start and its result. The change of company abandons the first
// flow, `fail` ends the second, and `complete` ends a third. Unmounting adds nothing, as no flow
// is open by then.
it("abandons a dialog's flow with the company and on closing, unless it has ended", () => {
  const { result, unmount } = renderHook(() => useUsageFlow('client_invite', true, {}));
  act(() => useAuthStore.getState().setAuth({ ...ACCOUNT, companyId: 'other' }));
  result.current().fail('network');
  result.current().complete();
  unmount();
  expect(story().join(' ')).toBe(
    'client_invite abandoned client_invite failed client_invite completed',
  );
});

it('follows a new plan to its first save, without its id', async () => {
  // Reported before the editor opens, and with the same id: that lets the first opening count as
  // `blank`, while the second is `existing` and starts no `plan_create`.
  reportPlanAssigned('workout', 'create', 'plan-7');
  const open = () => renderHook(() => usePlanEditorUsage('workout', 'client_plan', 'plan-7'));
  const { result, unmount } = open();
  // The measurement must hand the save's own rejection on unchanged, or the editor would take a
  // failed save for a success.
  await expect(measureSave(result.current, () => Promise.reject('full'))).rejects.toBe('full');
  await measureSave(result.current, async () => {});
  await measureSave(result.current, async () => {});
  unmount();
  open();
  expect(story().join(' ')).toBe(
    'plan_assigned plan_editor_opened plan_create plan_saved plan_saved completed plan_editor_opened',
  );
  // Index 1 is the first opening, right after `plan_assigned`; the last signal is the second
  // opening.
  expect([sent[1], sent.at(-1)]).toMatchObject([
    { props: { source: 'blank' } },
    { props: { source: 'existing' } },
  ]);
  expect(JSON.stringify(sent)).not.toContain('plan-7');
});
