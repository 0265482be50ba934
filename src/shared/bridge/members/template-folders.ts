import { event, request } from '../member';

export interface TemplateFolderChange {
  readonly actor: string;
  readonly company: string;
  readonly kind: string;
}

/** Folders of the template libraries. */
export const templateFolderMembers = {
  getTemplateLibraryMetadata: request<
    [query: { readonly kind: string; readonly ids?: readonly string[] }],
    unknown
  >('templateFolders:metadata'),
  templateFoldersGet: request<[kind: string, actorId: string], unknown>('templateFolders:get'),
  templateFoldersChange: request<[kind: string, actorId: string, operation: unknown], unknown>(
    'templateFolders:change',
  ),
  onTemplateFoldersChanged: event<TemplateFolderChange>('templateFolders:changed'),
};
