/*
 * Renders an acknowledged adoption whose live rows cannot be found, first with some rows still
 * counted and then with none. The detail lookup answers null throughout; only the count changes
 * between the two renders.
 */
import type { ProgramAdoptionRecord } from '@shared/programs/program-adoption';
import { cleanup, render, screen } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { i18n } from '@/i18n';
import { withCache } from '@/test/with-cache';
import { AdoptedProgram } from './adopted-program';

const AT = '2031-01-06';
const plan = { id: 'plan', name: 'Base', start_date: AT, end_date: null, workouts: [] };
const phase = { id: 'phase', name: 'Build', start_date: AT, end_date: null, plans: [plan] };
const source = { id: 'run', content_version: 1 };
/**
 * One phase with one plan is enough: each yields one line of its own. The status must be
 * acknowledged, as only then can the badge for missing rows replace the one for the status.
 */
const record: ProgramAdoptionRecord = {
  id: 'adoption',
  owner_id: 'anna',
  program: {
    id: 'adoption',
    user_id: 'felix',
    company_id: null,
    client_contract_id: null,
    created_by: 'anna',
    created_at: AT,
    snapshot: { source, start_date: AT, phases: [phase] },
  },
  request: {
    operation_id: 'adoption',
    template_id: 'run',
    content_version: 1,
    locale: 'en',
    adopted_at: AT,
  },
  fingerprint: '',
  status: 'acknowledged',
  error: null,
  attempts: 0,
  retry_at: 0,
  updated_at: AT,
};

it('says what of an adopted program was deleted since, and once if that is all of it', async () => {
  // The expected texts below are English, so the language is set rather than taken from the
  // environment.
  await i18n.changeLanguage('en');
  // Read by the stub at the time of the call, so changing it later affects the second render.
  let total = 1;
  const getPageAdvanced = async () => ({ success: true, data: { items: [], total } });
  const get = async () => ({ success: true, data: null });
  vi.stubGlobal('api', { entity: () => ({ get, getPageAdvanced }) });
  onTestFinished(() => void vi.unstubAllGlobals());
  render(<AdoptedProgram record={record} name="Run" onEditPlan={vi.fn()} />, withCache());
  expect(await screen.findByText('This phase was deleted or is yet to arrive')).toBeTruthy();
  expect(await screen.findByText('This plan was deleted or is yet to arrive')).toBeTruthy();
  // Removes the first render, whose lines would otherwise still be found by the last query.
  cleanup();
  total = 0;
  render(<AdoptedProgram record={record} name="Run" onEditPlan={vi.fn()} />, withCache());
  expect(await screen.findByText('Deleted or on its way')).toBeTruthy();
  // Neither the lines for single rows nor the usual status badge may stand beside the one summary.
  expect(screen.queryByText(/yet to arrive|Confirmed/)).toBeNull();
});
