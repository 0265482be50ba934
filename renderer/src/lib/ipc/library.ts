/*
 * Binds the calls for template libraries, tasks, files, food, recipes, search reports, the trainer
 * dashboard, dictation and video annotations to bridge members by name. Plain bindings pass a
 * page's arguments straight on. Where the bridge member wants another shape, or something has to
 * happen around the call, a private `request` constant is wrapped in a function.
 */
import type { ExpectedIdentity } from '@shared/bridge/members/session';
import type { IpcFailure } from '@shared/core/ipc-response';
import { withUploadUsage } from '../usage/upload-usage';
import { event, notAvailable, nothing, request } from './bridge-calls';

export const templateLibraries = {
  metadata: request('getTemplateLibraryMetadata'),
  folders: request('templateFoldersGet'),
  changeFolders: request('templateFoldersChange'),
  onFoldersChanged: event('onTemplateFoldersChanged'),
};

export const taskTemplates = {
  apply: request('taskTemplateApply'),
};

export const tasks = {
  getListModel: request('getTaskListModel'),
};

const uploadViaServer = request('uploadViaServer');

export const files = {
  /** Pages have no direct access to the storage; every upload goes through the server. */
  upload: async (..._args: unknown[]): Promise<IpcFailure> => notAvailable,
  download: request('downloadFile'),
  delete: request('deleteFile', nothing),
  getPresignedUrl: request('getPresignedUrl'),
  select: request('selectFile'),
  saveAs: request('saveFileAs'),
  // The request is handed over as a function, so the upload doesn't start until `withUploadUsage`
  // calls it. Calling `uploadViaServer` directly would leave that wrapper out.
  uploadViaServer: (path: string, thumbnailContextId?: string, expected?: ExpectedIdentity) =>
    withUploadUsage(path, () => uploadViaServer(path, thumbnailContextId, expected)),
  onDownloadProgress: event('onFileDownloadProgress'),
};

const foodSearch = request('foodSearch');

export const food = {
  // The named parameters fix what goes over the bridge: `search('Quark')` sends `'Quark'` and
  // three times `undefined`, and a surplus argument is dropped.
  search: (query: string, limit?: number, country?: string, category?: string) =>
    foodSearch(query, limit, country, category),
  clientMarket: request('foodClientMarket'),
  create: request('foodCreate'),
};

export const recipes = {
  listCompany: request('listCompanyRecipes'),
  createCompany: request('createCompanyRecipe'),
  updateCompany: request('updateCompanyRecipe'),
  publishCompany: request('publishCompanyRecipe'),
  deleteCompany: request('deleteCompanyRecipe'),
  listClient: request('listClientRecipes'),
  assign: request('assignClientRecipe'),
  onChanged: event('onRecipesChanged'),
};

/**
 * Both reports have a fallback, so a bridge without these members doesn't answer a search with the
 * usual `Not available` failure.
 */
export const searchAnalytics = {
  recordSearch: request('reportSearch', nothing),
  recordClick: request('reportSearchClick', nothing),
};

export const trainerDashboard = {
  get: request('trainerDashboardGet'),
  save: request('trainerDashboardSave'),
};

const reportDictation = request('planDictationOutcome');

/**
 * `outcome` takes two arguments but sends one object, `{ draftId, body }`, as the bridge member
 * expects.
 */
export const planDictation = {
  dictate: request('planDictationDictate'),
  /** What became of a dictated draft. */
  outcome: (draftId: string, body: object) => reportDictation({ draftId, body }),
};

export const videoAnnotations = {
  list: request('videoAnnotationsList'),
  put: request('videoAnnotationsPut'),
  delete: request('videoAnnotationsDelete'),
};
