import { i18n } from '@/i18n';
import { showSuccessToast } from './feedback';
import { ipc, unwrap } from './ipc';

/**
 * Asks the user where to save a text or a file that the page has made, writes it there and says so.
 * Returns false when they cancel. Pages may not download, so a link to a blob would do nothing.
 */
export async function saveFile(fileName: string, content: string | Uint8Array): Promise<boolean> {
  const isSaved = unwrap(await ipc.files.saveAs(fileName, content));
  if (isSaved) showSuccessToast(i18n.t('common.fileSaved'));
  return isSaved;
}
