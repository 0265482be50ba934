import { toast } from 'sonner';
import { i18n } from '@/i18n';
import { ipc, unwrap } from '@/lib/ipc';
import { beginProfileOperation, type ProfileOperation, saveOwnProfile } from './own-profile';

export const PICTURE_FILES = { name: 'Images', extensions: ['png', 'jpg', 'jpeg', 'gif', 'webp'] };

async function pickAndStore(operation: ProfileOperation) {
  const [path] = unwrap(await ipc.files.select({ filters: [PICTURE_FILES] }));
  if (!path || !operation.isCurrent()) return null;
  const upload = await ipc.files.uploadViaServer(path, undefined, operation.identity);
  if (!operation.isCurrent()) return null;
  const url = upload.success && upload.data?.url;
  if (!url) return 'avatarUploadFailed';
  return saveOwnProfile({ avatar_url: url }, operation).then(
    () => 'avatarUploaded' as const,
    () => 'avatarSaveFailed' as const,
  );
}

/** Lets the user pick a new profile picture. Ends silently when the account changes meanwhile. */
export async function changePicture(): Promise<void> {
  const operation = beginProfileOperation();
  if (!operation) return;
  const outcome = await pickAndStore(operation).catch(() => 'fileSelectError' as const);
  if (!outcome || !operation.isCurrent()) return;
  toast[outcome === 'avatarUploaded' ? 'success' : 'error'](i18n.t(`settings.profile.${outcome}`));
}
