import { compileStudioPreview } from '@shared/programs/studio-preview';
import type { StudioSource } from '@shared/programs/studio-source';
import { sampleSource } from '@shared/programs/testing/sample-source';
import { ACTIVITY_TYPES } from '@shared/training/activity-types';
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { entriesOf, withEntries } from '../lib/studio-structure';
import { WeekGrid } from './week-grid';

signedIn();

const press = (name: string | RegExp) => fireEvent.click(screen.getByRole('button', { name }));

function changeSets(): void {
  const sets = screen.getByRole('spinbutton', { name: i18n.t('programStudio.sets') });
  fireEvent.change(sets, { target: { value: '4' } });
  press(i18n.t('programStudio.apply'));
}

function addActivity(): void {
  const choose = (list: 'entryKind' | 'catalogEntry', option: string) => {
    fireEvent.click(screen.getByRole('combobox', { name: i18n.t(`programStudio.${list}`) }));
    fireEvent.click(screen.getByRole('option', { name: option }));
  };
  choose('entryKind', i18n.t('programStudio.activity'));
  choose('catalogEntry', String(ACTIVITY_TYPES[0]?.de));
  const [, add] = screen.getAllByRole('button', { name: i18n.t('programStudio.addEntry') });
  if (add) fireEvent.click(add);
}

it.each([
  ['changes an entry', /^Squat/, changeSets],
  ['adds another', i18n.t('programStudio.addEntry'), addActivity],
])(
  'keeps a weight that was saved elsewhere while a dialog is open that %s',
  (_, opener, finish) => {
    stubBridge({ exerciseCatalogPage: async () => ({ success: false, error: '' }) });
    const weighing = (value: number): StudioSource => {
      const source = sampleSource('program');
      const targets = { weight_kg: { mode: 'fixed', value } } as const;
      return { ...source, blocks: withEntries(source.blocks, (entry) => ({ ...entry, targets })) };
    };
    const onChange = vi.fn<(source: StudioSource) => void>();
    const grid = (source: StudioSource) => (
      <WeekGrid
        source={source}
        preview={compileStudioPreview(source, { start_date: '2026-12-28' })}
        references={source.references}
        companyContext={false}
        week={1}
        onShowWeek={() => {}}
        onChange={onChange}
      />
    );
    const { rerender } = render(grid(weighing(100)), withCache());
    press(opener);
    rerender(grid(weighing(80)));
    finish();
    const [squat] = entriesOf(onChange.mock.lastCall?.[0].blocks ?? []);
    expect(squat?.targets.weight_kg?.value).toBe(80);
  },
);
