/*
 * Fetches the QR image of a link, either as a data URL or as a PNG file that the user saves.
 * Saving leads from the fetch through the dialog, which proposes a cleaned name, to the write.
 */
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { desktop } from '../../platform/current';
import type { DesktopWindow } from '../../platform/desktop';
import { saveFile } from '../files/save-file';
import { fetchBytes } from '../sdk/call-endpoint';

const MAX_STEM_LENGTH = 80;

const fetchQr = (id: string, size: number) =>
  fetchBytes(ApiEndpoints.staffSurveyPublicLinkQR, { params: { id }, query: { size } });

/** The suggestion contains the link's label, which is free text. */
export function safeQrFileName(suggested: string): string {
  // Keeps what follows the last slash or backslash, so a label cannot name a folder. Leading dots
  // are removed after the filter, since dropping a character can bring a dot to the front.
  const stem = [...(suggested.split(/[/\\]/).at(-1) ?? '')]
    .filter((character) => character >= ' ' && !'<>:"|?*'.includes(character))
    .join('')
    .replace(/^\.+/, '')
    .trim()
    .replace(/\.png$/i, '');
  // Spreading cuts by code point, so a surrogate pair at the limit is not split.
  return `${[...stem].slice(0, MAX_STEM_LENGTH).join('') || 'anamnese'}.png`;
}

export async function linkQrDataUrl(linkId: string, size = 512): Promise<string> {
  return `data:image/png;base64,${(await fetchQr(linkId, size)).toString('base64')}`;
}

/** False when the user cancels. The image is fetched first, so a failure opens no dialog. */
export async function saveLinkQr(
  parent: DesktopWindow,
  linkId: string,
  suggestedName: string,
  size = 1024,
): Promise<boolean> {
  const png = await fetchQr(linkId, size);
  const path = await desktop().dialogs.save({
    parent,
    proposed: safeQrFileName(suggestedName),
    filters: [{ name: 'PNG', extensions: ['png'] }],
  });
  if (!path) return false;
  await saveFile(path, png);
  return true;
}
