/*
 * Sets the picture of one exercise, from a selected file or from an image blob. Both ways pass
 * `take` a function that yields a local path; `take` opens a context first, and `write` then
 * uploads the file into that context and attaches the medium under the same context id.
 * `useAction` wraps the whole run, so a throw from any step, picking included, reaches `sayError`.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAction } from '@/hooks/use-action';
import { useSentence } from '@/hooks/use-sentence';
import { showSuccessToast } from '@/lib/feedback';
import { friendlyError, WordedError } from '@/lib/friendly-error';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQueryClient } from '@/lib/query/view-query';
import { IMAGE_EXTENSIONS } from '../lib/thumbnails';

type Way = 'file' | 'frame';

/** Two ways to a picture, one upload and one write. Neither rejects: failures end in `error`. */
export function useSetThumbnail(exerciseId: string, onSaved: () => void) {
  const { t } = useTranslation();
  const cache = useQueryClient();
  // It keeps its last value after a run; `isBusy` decides whether it is reported as `running`.
  const [way, setWay] = useState<Way>();
  const [error, sayError] = useSentence();
  const { run, isBusy } = useAction((thrown) => sayError((t) => friendlyError(thrown, t)));

  async function write(path: string, contextId: string) {
    const media = unwrap(await ipc.files.uploadViaServer(path, contextId));
    const response = await ipc.exerciseThumbnail.set(exerciseId, media.id, contextId);
    // A 4xx answer carries a reason worth showing in a sentence of its own. Any other failure is
    // left to `unwrap` below.
    if (!response.success && response.status && response.status < 500 && response.status >= 400) {
      throw new WordedError(t('workouts.library.thumbnail.refused', { reason: response.error }));
    }
    unwrap(response);
    // Awaited first, so the message and `onSaved` come after the refresh.
    await refreshReads(cache, [queryKeys.exercises.all()]);
    showSuccessToast(t('workouts.library.thumbnail.saved'));
    onSaved();
  }

  const take = (by: Way, getPath: () => Promise<string | undefined>) =>
    run(async () => {
      setWay(by);
      sayError();
      const contextId = unwrap(await ipc.exerciseThumbnail.openContext());
      const path = await getPath();
      // Without a path nothing is uploaded, and no success is announced.
      if (path) await write(path, contextId);
    });

  const fromFile = () =>
    take('file', async () => {
      const filters = [
        { name: t('workouts.library.thumbnail.pictures'), extensions: IMAGE_EXTENSIONS },
      ];
      // An empty selection leaves `path` undefined, which `take` treats as nothing to do.
      const [path] = unwrap(await ipc.files.select({ filters }));
      return path;
    });

  const fromFrame = (image: Blob) =>
    take('frame', async () => {
      const bytes = new Uint8Array(await image.arrayBuffer());
      return unwrap(await ipc.chat.saveTempMediaFile(bytes, 'jpg', 'thumbnail')).filePath;
    });

  return { running: isBusy ? way : undefined, error, fromFile, fromFrame };
}
