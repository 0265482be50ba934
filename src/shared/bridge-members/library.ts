/*
 * Gives pages their calls for template folders, tasks, files, recipes, foods, dictation, video
 * annotations and search reports. A file typically passes through several of them: selectFile
 * yields strings, uploadViaServer takes one file path and answers with the server's record of it.
 * Changes to folders and recipes are announced by events that name a kind, so a listener can read
 * again just that part. Requests declared without a result type, such as the deletes and the
 * search reports, promise the page no data.
 */
import type { MediaCategory } from '../media-category';
import type { CompanyChange } from './clients';
import { event, request } from './member';
import type { ExpectedIdentity } from './session';

/**
 * Every field is optional, and so is the argument itself, so selectFile() is a valid call.
 */
export interface FileSelectOptions {
  readonly filters?: readonly { readonly name: string; readonly extensions: readonly string[] }[];
  /**
   * The answer is a list whether or not this is set. Take the first element for a single file, and
   * expect that the list can be empty.
   */
  readonly multiple?: boolean;
}

/** What the server keeps of an uploaded file. */
export interface UploadedMedia {
  readonly id: string;
  readonly url: string;
  /**
   * May be absent, so a page needs something else to show in its place.
   */
  readonly thumbnail_url?: string;
  readonly filename: string;
  readonly size: number;
  readonly mime_type: string;
  /**
   * Not tied to MediaCategory, which fetchMedia expects: this is any string and has to be checked
   * or mapped before it is passed on there.
   */
  readonly media_type: string;
}

/**
 * Names the company in company, not in companyId as CompanyChange does, so one handler cannot read
 * both events alike. The kind is the value that templateFoldersGet takes first.
 */
export interface TemplateFolderChange {
  readonly actor: string;
  readonly company: string;
  readonly kind: string;
}

/**
 * Both the answer of a read and the body of a save. Saving also requires initialize_only, so a
 * record that was read cannot be sent back unchanged.
 */
export interface TrainerDashboardPreferences {
  readonly user_id: string;
  /**
   * Not optional, so a save carries the full list and not just the metrics that changed.
   */
  readonly metrics: readonly string[];
}

/**
 * Declares no draft id, although planDictationOutcome requires one; the page has to hold that id
 * apart from this answer.
 */
export interface PlanDictationDraft {
  readonly transcript: string;
  readonly language: string;
  readonly provider: { readonly transcriber: string; readonly structurer: string };
  /**
   * The days are unknown and need a check before a plan is built from them.
   */
  readonly plan: { readonly sequential: boolean; readonly days: readonly unknown[] };
  /**
   * Warnings come beside a plan, not instead of one, so both may have to be shown.
   */
  readonly warnings: readonly unknown[];
}

/**
 * The part that a search and a click on its results have in common. No id links the two reports,
 * so a click should repeat the same query, domain and surface as its search.
 */
interface SearchContext {
  readonly query: string;
  readonly domain: string;
  readonly surface: string;
  readonly trigger?: string;
}

export interface SearchReport extends SearchContext {
  /**
   * Required, so a search that found nothing is reported with 0 and not by leaving the field out.
   */
  readonly resultCount: number;
}

export interface SearchClickReport extends SearchContext {
  readonly entityKind: string;
  readonly entityId: string;
  readonly source?: string;
  /**
   * Optional, and the type does not say whether counting starts at 0 or 1; callers have to agree
   * on one.
   */
  readonly rank?: number;
}

/** Template folders, tasks, files, recipes and foods, dictation and video annotations. */
export const libraryMembers = {
  getTemplateLibraryMetadata: request<
    [query: { readonly kind: string; readonly ids?: readonly string[] }],
    unknown
  >('templateFolders:metadata'),
  templateFoldersGet: request<[kind: string, actorId: string], unknown>('templateFolders:get'),
  templateFoldersChange: request<[kind: string, actorId: string, operation: unknown], unknown>(
    'templateFolders:change',
  ),
  onTemplateFoldersChanged: event<TemplateFolderChange>('templateFolders:changed'),

  taskTemplateApply: request<[templateId: string], { readonly id: string; readonly title: string }>(
    'taskTemplates:apply',
  ),
  getTaskListModel: request<[query: unknown], unknown>('tasks:getListModel'),

  selectFile: request<[options?: FileSelectOptions], readonly string[]>('file-storage:select-file'),
  uploadViaServer: request<
    [filePath: string, thumbnailContextId?: string, expected?: ExpectedIdentity],
    UploadedMedia
  >('file-storage:upload-via-server'),
  downloadFile: request<[file: unknown, savePath?: string], string>('file-storage:download'),
  deleteFile: request<[file: unknown]>('file-storage:delete'),
  getPresignedUrl: request<[storagePath: string, expiresInSeconds?: number], string>(
    'file-storage:get-presigned-url',
  ),
  fetchMedia: request<
    [source: string, category: MediaCategory, playback?: boolean, refresh?: boolean],
    string
  >('file-storage:fetch-media'),
  onFileDownloadProgress: event<unknown>('file-storage:download-progress'),

  foodSearch: request<
    [query: string, limit?: number, country?: string, category?: string],
    readonly unknown[]
  >('food:search'),
  foodClientMarket: request<[contractId: string], unknown>('food:clientMarket'),
  listCompanyRecipes: request<[], readonly unknown[]>('recipes:company:list'),
  createCompanyRecipe: request<[input: unknown], unknown>('recipes:company:create'),
  updateCompanyRecipe: request<[recipeId: string, input: unknown], unknown>(
    'recipes:company:update',
  ),
  publishCompanyRecipe: request<[recipeId: string, published: boolean], unknown>(
    'recipes:company:publish',
  ),
  deleteCompanyRecipe: request<[recipeId: string]>('recipes:company:delete'),
  listClientRecipes: request<[], readonly unknown[]>('recipes:client:list'),
  assignClientRecipe: request<[contractId: string, input: unknown], unknown>(
    'recipes:client:assign',
  ),
  onRecipesChanged: event<CompanyChange & { readonly kind: 'company' | 'client' }>(
    'recipes:changed',
  ),

  trainerDashboardGet: request<[], TrainerDashboardPreferences>('trainerDashboard:get'),
  trainerDashboardSave: request<
    [preferences: TrainerDashboardPreferences & { readonly initialize_only: boolean }],
    TrainerDashboardPreferences
  >('trainerDashboard:save'),

  planDictationDictate: request<[body: unknown], PlanDictationDraft>('planDictation:dictate'),
  planDictationOutcome:
    request<[{ readonly draftId: string; readonly body: unknown }]>('planDictation:outcome'),
  videoAnnotationsList: request<
    [account: string, mediaId: string],
    { readonly annotations: readonly unknown[] }
  >('videoAnnotations:list'),
  videoAnnotationsPut: request<[account: string, annotation: unknown], unknown>(
    'videoAnnotations:put',
  ),
  videoAnnotationsDelete:
    request<[account: string, mediaId: string, annotationId: string]>('videoAnnotations:delete'),

  reportSearch: request<[report: SearchReport]>('search-analytics:search'),
  reportSearchClick: request<[report: SearchClickReport]>('search-analytics:click'),
};
