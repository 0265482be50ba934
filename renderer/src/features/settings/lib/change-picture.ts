/*
 * Takes a new profile picture from the file dialog to the server in three steps: pick, upload, and
 * save the address in the profile. The account is noted before the first step and compared after
 * each wait, so a sign-in as someone else ends the run. Each step words its own failure, and the
 * one outer catch shows it.
 */
import { i18n } from '@/i18n';
import { showErrorToast, showSuccessToast } from '@/lib/feedback';
import { wordedFailure } from '@/lib/friendly-error';
import { ipc, unwrap } from '@/lib/ipc';
import { beginProfileOperation, type ProfileOperation, saveOwnProfile } from './own-profile';

export const PICTURE_FILES = { name: 'Images', extensions: ['png', 'jpg', 'jpeg', 'gif', 'webp'] };

type Step = 'fileSelectError' | 'avatarUploadFailed' | 'avatarSaveFailed';

/**
 * Takes the step first and gives back a handler for `catch`, which throws the failure again in
 * that step's words.
 */
const orSay = (step: Step) => (reason: unknown) => {
  throw wordedFailure(i18n.t(`settings.profile.${step}`), reason);
};

async function upload(path: string, { identity }: ProfileOperation): Promise<string> {
  const { url } = unwrap(await ipc.files.uploadViaServer(path, undefined, identity));
  // Stops here, so that a profile is never saved with an empty picture address.
  if (!url) throw new Error('The server returned no address');
  return url;
}

/** False when the user cancels, or another account is signed in by now. */
async function pickAndStore(operation: ProfileOperation): Promise<boolean> {
  const picking = ipc.files.select({ filters: [PICTURE_FILES] }).then(unwrap);
  const [path] = await picking.catch(orSay('fileSelectError'));
  // The dialog can stay open for long, so the account is checked before anything is uploaded.
  if (!path || !operation.isCurrent()) return false;
  const avatar_url = await upload(path, operation).catch(orSay('avatarUploadFailed'));
  if (!operation.isCurrent()) return false;
  await saveOwnProfile({ avatar_url }, operation).catch(orSay('avatarSaveFailed'));
  return true;
}

/** Lets the user pick a new profile picture. Ends silently when the account changes meanwhile. */
export async function changePicture(): Promise<void> {
  const operation = beginProfileOperation();
  if (!operation) return;
  try {
    const isStored = await pickAndStore(operation);
    if (isStored && operation.isCurrent())
      showSuccessToast(i18n.t('settings.profile.avatarUploaded'));
  } catch (failure) {
    // A failure after an account change isn't shown to the new user.
    if (operation.isCurrent()) showErrorToast(failure);
  }
}
