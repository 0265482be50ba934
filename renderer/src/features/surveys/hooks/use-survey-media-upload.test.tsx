/*
 * Runs one upload per case with the file picker, the server upload and the entity API stubbed. It
 * compares the returned block, the final state, and how many links were created and media items
 * deleted.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { useSurveyMediaUpload } from './use-survey-media-upload';

signedIn();

const MEDIA = { id: 'm', url: 'https://server.example/m', filename: 'Squat.MOV' };
const FAILURE = { success: false, error: 'Disk full' };
/**
 * The stubbed upload names no `mime_type`, so 'video/quicktime' has to come from the extension,
 * and the upper-case '.MOV' shows that its case doesn't matter.
 */
const BLOCK = {
  mediaItemId: 'm',
  mediaUrl: MEDIA.url,
  fileName: 'Squat.MOV',
  mimeType: 'video/quicktime',
};

it.each<[string, object, { paths?: string[]; fails?: 'upload' | 'link'; removesBlock?: boolean }]>([
  ['reaches its block', { result: BLOCK, state: 'done', links: 1, deletions: 0 }, {}],
  ['is cancelled', { result: null, state: 'idle', links: 0, deletions: 0 }, { paths: [] }],
  ['fails', { result: null, state: 'error', links: 0, deletions: 0 }, { fails: 'upload' }],
  ['gets no link', { result: null, state: 'error', links: 1, deletions: 1 }, { fails: 'link' }],
  [
    'outlives its block',
    { result: null, state: 'idle', links: 0, deletions: 1 },
    { removesBlock: true },
  ],
])(
  'leaves the right rows behind when an upload %s',
  async (_case, expected, { paths = ['/clips/Squat.MOV'], fails, removesBlock }) => {
    let hasBlock = true;
    stubBridge({
      selectFile: async () => ok(paths),
      uploadViaServer: async () => {
        // With `removesBlock` the block vanishes during the upload, after the check that follows
        // the picker. So no link is created and the one uploaded item is deleted.
        hasBlock = !removesBlock;
        return fails === 'upload' ? FAILURE : ok(MEDIA);
      },
    });
    const [create, remove] = [
      vi.fn(async () => (fails === 'link' ? FAILURE : ok({}))),
      vi.fn(async () => ok(true)),
    ];
    vi.stubGlobal('api', { entity: () => ({ create, delete: remove }) });
    const hook = renderHook(useSurveyMediaUpload).result;
    const result = await act(() => hook.current.upload('video', 's', () => hasBlock));
    expect({
      result,
      state: hook.current.state,
      links: create.mock.calls.length,
      deletions: remove.mock.calls.length,
    }).toEqual(expected);
  },
);
