/*
 * Ties the requests and the change event of template folders to their channels. Reading and
 * changing folders answer with the same type, so a caller can treat both results alike.
 */
import type {
  FolderOperation,
  LibraryFolders,
  LibraryKind,
  TemplateLibraryMetadata,
  TemplateLibraryMetadataQuery,
} from '../../library/template-folders';
import { event, request } from '../member';

/**
 * Tells whose folders of which kind changed but carries no folders, so a listener that shows them
 * has to ask again through templateFoldersGet.
 */
export interface TemplateFolderChange {
  readonly actor: string;
  readonly company: string;
  readonly kind: LibraryKind;
}

export const templateFolderMembers = {
  getTemplateLibraryMetadata: request<
    [query: TemplateLibraryMetadataQuery],
    TemplateLibraryMetadata
  >('templateFolders:metadata'),
  templateFoldersGet: request<[kind: LibraryKind, actorId: string], LibraryFolders>(
    'templateFolders:get',
  ),
  templateFoldersChange: request<
    [kind: LibraryKind, actorId: string, operation: FolderOperation],
    LibraryFolders
  >('templateFolders:change'),
  onTemplateFoldersChanged: event<TemplateFolderChange>('templateFolders:changed'),
};
