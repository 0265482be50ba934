/*
 * Publishes a template while the stubbed save fails as if offline, and expects one toast saying
 * that it has only been saved.
 */
import type { StudioInput } from '@shared/programs/studio-protocol';
import { sampleSource } from '@shared/programs/testing/sample-source';
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { newShelfItem } from '../lib/studio-shelf';
import { useTemplateEditor } from './use-template-editor';

signedIn();

/**
 * Vitest lifts the mock above the imports, so the object it hands out has to be hoisted too.
 */
const toast = vi.hoisted(() => ({ info: vi.fn() }));
vi.mock('sonner', () => ({ toast }));

it('says that a program which is published offline has only been saved', async () => {
  const queue: object[] = [];
  stubBridge({
    programStudioList: async () => ok([]),
    programStudioDrafts: async () => ok([]),
    programStudioPending: async () => ok([...queue]),
    programStudioSaveLocal: async () => ok(null),
    programStudioSave: async (_: string, { operation_id }: StudioInput<'save'>) => {
      // The id is queued before the failure is answered: the command looks for its own id among
      // the pending writes, and only then takes the error for a queued write.
      queue.push({ id: operation_id, path: '' });
      return { success: false, error: 'Offline' };
    },
  });
  const opened = newShelfItem(sampleSource('program'));
  const { result } = renderHook(() => useTemplateEditor('company', opened, vi.fn()), withCache());
  await act(async () => result.current.publish());
  expect(toast.info.mock.calls).toEqual([[i18n.t('programStudio.onlySaved')]]);
});
