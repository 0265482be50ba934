/*
 * Lists, uploads, deletes and downloads a client's files. Each file is a row in fileUploads that
 * points to a stored object, so uploading and deleting take two steps whose order matters. Both
 * refresh the reads of that table afterwards.
 */
import type { TableRow } from '@shared/sdk/table-row';
import { writableFileName } from '@shared/text/file-name';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { currentActorScope } from '@/hooks/use-actor-scope';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { finishBeforeClosing } from '@/lib/editors/finish-before-closing';
import { ipc, unwrap } from '@/lib/ipc';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereEquals } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { entityInvalidationKeys } from '@/lib/query/table-reads';
import { useQuery } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';

export type ClientFile = TableRow<'file_uploads'>;

/**
 * Empty names are skipped as well as missing ones, so the id is the last resort.
 */
export const fileName = (file: ClientFile): string =>
  file.original_filename || file.filename || file.id;

/**
 * The stored object goes by its media id; rows without one use their own id.
 */
const handleOf = ({ id, media_id, storage_path }: ClientFile) => ({
  id: media_id ?? id,
  storagePath: storage_path ?? undefined,
});

async function pickAndUpload(clientId: string) {
  // Taken before the file dialog opens and compared after the upload. If the account or company
  // has changed meanwhile, the error stops the row from being written under the wrong one.
  const scope = currentActorScope();
  const { userId = null, companyId = null } = useAuthStore.getState();
  const [path] = unwrap(await ipc.files.select());
  // Nothing was chosen, which counts as success and not as an error. Of several paths only the
  // first is used.
  if (!path) return { success: true as const };
  const upload = async () => {
    const media = unwrap(await ipc.files.uploadViaServer(path, undefined, { userId, companyId }));
    if (currentActorScope() !== scope) throw new Error('ACTOR_SCOPE_CHANGED');
    // The row belongs to the client, while uploaded_by names the user who is signed in. The
    // original name is the last part of the path, split at either slash: C:\docs\plan.pdf gives
    // plan.pdf.
    return ipc.entity('fileUploads').create({
      user_id: clientId,
      uploaded_by: userId,
      uploaded_at: new Date().toISOString(),
      media_id: media.id,
      filename: media.filename,
      original_filename: path.split(/[\\/]/).at(-1) ?? null,
      mime_type: media.mime_type,
      file_size: media.size,
      url: media.url,
    });
  };
  // Covers the upload and the row together, as one promise.
  return finishBeforeClosing(upload());
}

/** The object goes first: a row that is left can be deleted again, an orphaned object can't. */
async function deleteFile(file: ClientFile) {
  unwrap(await ipc.files.delete(handleOf(file)));
  return ipc.entity('fileUploads').delete(file.id);
}

export function useClientFiles(clientId: string) {
  const invalidate = entityInvalidationKeys('fileUploads');
  return {
    files: useQuery({
      queryKey: queryKeys.clients.files(clientId),
      queryFn: () =>
        fetchAllEntityRows('fileUploads', {
          filters: [whereEquals('user_id', clientId)],
          orderBy: 'uploaded_at',
          orderDir: 'DESC',
        }),
    }),
    upload: useIpcMutation(() => pickAndUpload(clientId), { invalidate }),
    remove: useIpcMutation(deleteFile, { invalidate }),
  };
}

/** Saves a file in the downloads folder. `percent` is known only while bytes of a known size arrive. */
export function useFileDownload(file: ClientFile) {
  const { t } = useTranslation();
  const [percent, setPercent] = useState<number>();
  async function download() {
    const handle = handleOf(file);
    // Progress arrives for any download, so it is matched by the handle's id, which may be the
    // media id and not the row's.
    const release = ipc.files.onDownloadProgress(({ fileId, loaded, total }) => {
      const size = total ?? file.file_size;
      // With 500 of 2000 bytes loaded this gives 25; more bytes than expected stop at 100. Without
      // a size, or with 0, percent stays undefined, which also avoids dividing by zero.
      if (fileId === handle.id && size)
        setPercent(Math.min(100, Math.floor((loaded / size) * 100)));
    });
    try {
      return await ipc.files.download(handle, writableFileName(fileName(file)) || file.id);
    } finally {
      // Runs after a failure too, so no listener is left behind and the next download starts
      // without an old percentage.
      release();
      setPercent(undefined);
    }
  }
  const { mutate, isPending } = useIpcMutation(download, {
    successMessage: (path) => t('clients.files.saved', { path }),
  });
  return { start: () => mutate(), isRunning: isPending, percent };
}
