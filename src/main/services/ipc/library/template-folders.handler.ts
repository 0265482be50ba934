/*
 * Answers three page requests about template libraries. Metadata is read through `mirrorReader`
 * for the caller's company, while folder reads and changes both go to `requestLibraryFolders`. The
 * zod schemas shape the arguments before `run` gets them, and the two folder entries share one
 * `failure`.
 */
import { FOLDER_OPS, libraryKinds } from '@shared/library/template-folders';
import { z } from 'zod';
import { readTemplateLibraryMetadata } from '../../library/library-metadata';
import { requestLibraryFolders } from '../../library/template-folders';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { sdkStorage } from '../../persistence/sdk-storage';
import { BaseIpcHandler } from '../base-ipc-handler';
import { labelled } from '../failure';
import type { RequestTable } from '../request-table';
import { namingAccountChange } from '../server-failure';

const INVALID_IDS = 'Invalid template ids';
const MAX_TEMPLATE_IDS = 200;

const kind = z.enum(libraryKinds, 'Invalid library');
const actor = z.guid('Invalid library');

/**
 * Only these four fields are checked. A loose object keeps further fields, so they travel on to
 * `requestLibraryFolders` with the rest.
 */
const operation = z.looseObject({
  action: z.enum(FOLDER_OPS),
  id: z.string(),
  revision: z.int(),
  operation_id: z.string(),
});

/**
 * `kind` picks the shape. A supplement query must bring `ids`, from none up to 200, while `ids`
 * sent with a nutrition query are dropped.
 */
const metadataQuery = z.discriminatedUnion(
  'kind',
  [
    z.object({ kind: z.literal('nutrition') }),
    z.object({
      kind: z.literal('supplement'),
      ids: z.array(z.string(INVALID_IDS), INVALID_IDS).max(MAX_TEMPLATE_IDS),
    }),
  ],
  'Invalid library metadata request',
);

const failure = namingAccountChange(labelled('[TemplateFolders] Request failed:'));

/** The folders of the template libraries, which live on the server. */
export class TemplateFoldersIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getTemplateLibraryMetadata: {
      label: 'template library metadata',
      args: z.tuple([metadataQuery]),
      run: ([query], { account: { userId, companyId } }) => {
        // The mirror must belong to the user who asked, or the read could show another account's
        // rows. A missing company ends in the same error.
        if (!companyId || sdkStorage.getMirrorOwner() !== userId) {
          throw new Error('Account session changed');
        }
        return readTemplateLibraryMetadata(mirrorReader, companyId, query);
      },
    },
    templateFoldersGet: {
      label: 'template library',
      args: z.tuple([kind, actor]),
      run: (library, { account }) => requestLibraryFolders(account, ...library),
      failure,
    },
    templateFoldersChange: {
      label: 'template library',
      args: z.tuple([kind, actor, operation]),
      // `change` is the checked tuple of kind, actor and operation; the read above passes the
      // first two only.
      run: (change, { account }) => requestLibraryFolders(account, ...change),
      failure,
    },
  };
}
