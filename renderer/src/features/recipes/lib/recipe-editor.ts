import { isSameJson } from '@shared/core/canonical-json';
import type {
  CompanyRecipeFields,
  CompanyRecipeRow,
  CreateCompanyRecipeInput,
  UpdateCompanyRecipeInput,
} from '@shared/nutrition/recipes';
import { createStore } from 'zustand';
import { i18n } from '@/i18n';
import { WordedError } from '@/lib/friendly-error';
import { hasStatus } from '@/lib/ipc';
import {
  type CompanyRecipeData,
  composeEditorRecipe,
  effectiveMacros,
  parseCompanyRecipeData,
} from './recipe-data';

export interface RecipeValues {
  readonly name: string;
  readonly description: string;
  readonly category: string;
  readonly difficulty: string;
  readonly data: CompanyRecipeData;
}

type RecipeAction = 'publish' | 'reload' | 'delete' | 'upload';

export interface RecipeEditorState {
  /** The stored row that `values` are based on; null until a new recipe is saved. */
  readonly baseline: CompanyRecipeRow | null;
  readonly values: RecipeValues;
  readonly isDirty: boolean;
  /** Running and queued. */
  readonly saves: number;
  readonly action: RecipeAction | null;
  /** Somebody else changed the recipe: saving is refused until it is reloaded. */
  readonly sourceChanged: boolean;
  /** Why the last save was refused; null once the name is another one. */
  readonly refused: RefusalReason | null;
}

export interface RecipeServer {
  /** False once another account is signed in. */
  isCurrent(): boolean;
  /** Never from a cache. */
  read(id: string): Promise<CompanyRecipeRow | undefined>;
  create(input: CreateCompanyRecipeInput): Promise<CompanyRecipeRow>;
  update(id: string, input: UpdateCompanyRecipeInput): Promise<CompanyRecipeRow>;
  publish(id: string, isPublished: boolean): Promise<CompanyRecipeRow>;
  delete(id: string): Promise<unknown>;
}

type RefusalReason =
  | 'nameRequired'
  | 'nameTaken'
  | 'invalidNutrition'
  | 'sourceChanged'
  | 'notFound'
  | 'imageUploadPending'
  | 'actionPending';

export class RecipeRefusal extends WordedError {
  constructor(readonly reason: RefusalReason) {
    super(i18n.t(`nutrition.recipes.${reason}`));
  }
}

const valuesOf = (row: CompanyRecipeRow | null): RecipeValues => ({
  name: row?.name ?? '',
  description: row?.description ?? '',
  category: row?.category ?? 'other',
  difficulty: row?.difficulty ?? '',
  data: parseCompanyRecipeData(row?.data),
});

export const fieldsOf = ({
  name,
  description,
  category,
  difficulty,
  data,
}: RecipeValues): CompanyRecipeFields => ({
  name: name.trim(),
  description: description.trim() || null,
  category,
  difficulty: difficulty || null,
  data: composeEditorRecipe(data, effectiveMacros(data)),
});

const hasContentOf = (row: CompanyRecipeRow, other: CompanyRecipeFields | null): boolean =>
  other !== null &&
  (['name', 'description', 'category', 'difficulty', 'data'] as const).every((field) =>
    isSameJson(row[field], other[field]),
  );

export function refusalOf({ name, data }: RecipeValues): RecipeRefusal | null {
  if (!name.trim()) return new RecipeRefusal('nameRequired');
  const isInvalid = Object.values(data.macros).some(
    (value = 0) => !(Number.isFinite(value) && value >= 0),
  );
  return isInvalid ? new RecipeRefusal('invalidNutrition') : null;
}

/**
 * Edits one company recipe. The server has no compare-and-swap, so every update first checks that
 * the recipe is still the one that the values are based on.
 */
export class RecipeEditor {
  readonly #store = createStore<RecipeEditorState>(() => ({
    baseline: null,
    values: valuesOf(null),
    isDirty: false,
    saves: 0,
    action: null,
    sourceChanged: false,
    refused: null,
  }));
  readonly getState = this.#store.getState;
  readonly subscribe = this.#store.subscribe;
  readonly #set = this.#store.setState;
  #queue: Promise<unknown> = Promise.resolve();
  /** All attempts to save a new recipe name the same. */
  readonly #id: string;
  /** The contents of a write without a response: it may have arrived. */
  #sent: CompanyRecipeFields | null = null;

  constructor(
    private readonly server: RecipeServer,
    row: CompanyRecipeRow | null,
  ) {
    this.#id = row?.id ?? crypto.randomUUID();
    if (row) this.#adopt(row);
  }

  get isBusy(): boolean {
    return this.getState().saves > 0 || this.getState().action !== null;
  }

  edit(change: (values: RecipeValues) => Partial<RecipeValues>): void {
    const { values, refused } = this.getState();
    const fields = change(values);
    const isRenamed = fields.name !== undefined;
    this.#set({
      values: { ...values, ...fields },
      isDirty: true,
      refused: isRenamed ? null : refused,
    });
  }

  discard(): void {
    this.#set({ values: valuesOf(this.getState().baseline), isDirty: false, refused: null });
  }

  /** Takes the row as a list shows it. Call it again when no longer busy: an echo may outrun its reply. */
  receive(row: CompanyRecipeRow): void {
    const { baseline } = this.getState();
    if (!baseline || this.isBusy || row.updated_at === baseline.updated_at) return;
    // An older version is one that this editor has replaced.
    if (Date.parse(row.updated_at) >= Date.parse(baseline.updated_at)) this.#meet(row);
  }

  /** Saves run one after the other. Resolves to false for one that had nothing to write. */
  async save(): Promise<boolean> {
    const { action, isDirty, values, saves } = this.getState();
    if (action === 'upload') throw new RecipeRefusal('imageUploadPending');
    if (action === 'publish' || action === 'reload') throw new RecipeRefusal('actionPending');
    if (!isDirty || action === 'delete') return false;
    this.#set({ saves: saves + 1 });
    const save = this.#queue
      .then(() => this.#write(values))
      .catch((error: unknown) => {
        if (error instanceof RecipeRefusal) this.#set({ refused: error.reason });
        throw error;
      });
    this.#queue = save.catch(() => {});
    return this.#forCurrentAccount(save).finally(() =>
      this.#set({ saves: this.getState().saves - 1 }),
    );
  }

  publish(isPublished: boolean): Promise<boolean> {
    return this.#actOnStored('publish', async (id) => {
      this.#sent = this.getState().baseline;
      const row = await this.server.publish(id, isPublished);
      this.#sent = null;
      this.#meet(row);
    });
  }

  reload(): Promise<boolean> {
    return this.#act('reload', async () => {
      const row = await this.server.read(this.#id);
      if (!row) throw new RecipeRefusal('notFound');
      this.#adopt(row);
    });
  }

  delete(): Promise<boolean> {
    return this.#actOnStored('delete', async (id) => {
      await this.server.delete(id);
      this.#set({ isDirty: false });
    });
  }

  /** Holds back saving, publishing and reloading until the picture is in its step. */
  upload(work: () => Promise<unknown>): Promise<boolean> {
    return this.#act('upload', work);
  }

  async #write(values: RecipeValues): Promise<boolean> {
    if (!this.getState().isDirty || this.getState().values !== values || !this.server.isCurrent())
      return false;
    const refusal = refusalOf(values);
    if (refusal) throw refusal;
    const stored = await this.#readBase();
    if (!this.server.isCurrent()) return false;
    const fields = fieldsOf(values);
    const cleared = {
      clear_description: !fields.description,
      clear_difficulty: !fields.difficulty,
    };
    this.#sent = fields;
    const write = stored
      ? this.server.update(this.#id, { ...fields, ...cleared })
      : this.server.create({ id: this.#id, ...fields });
    const row = await write.catch((error: unknown) => {
      throw hasStatus(error, 409) ? new RecipeRefusal('nameTaken') : error;
    });
    this.#sent = null;
    this.#set({ baseline: row, isDirty: this.getState().values !== values, refused: null });
    return true;
  }

  /** The stored recipe, if this editor's own writes have led to it; null before there is one. */
  async #readBase(): Promise<CompanyRecipeRow | null> {
    const { baseline } = this.getState();
    const row = baseline || this.#sent ? await this.server.read(this.#id) : undefined;
    if (row?.updated_at !== baseline?.updated_at && !(row && hasContentOf(row, this.#sent))) {
      this.#set({ sourceChanged: true });
      throw new RecipeRefusal('sourceChanged');
    }
    if (row) this.#set({ baseline: row, sourceChanged: false });
    return row ?? null;
  }

  /** A newer row becomes the baseline, unless unsaved edits would then overwrite what it changed. */
  #meet(row: CompanyRecipeRow): void {
    const { baseline, isDirty } = this.getState();
    if (hasContentOf(row, baseline) || (isDirty && hasContentOf(row, this.#sent)))
      this.#set({ baseline: row, sourceChanged: false });
    else if (isDirty) this.#set({ sourceChanged: true });
    else this.#adopt(row);
  }

  #adopt(row: CompanyRecipeRow): void {
    this.#set({
      baseline: row,
      values: valuesOf(row),
      isDirty: false,
      sourceChanged: false,
      refused: null,
    });
  }

  async #actOnStored(
    action: RecipeAction,
    work: (id: string) => Promise<unknown>,
  ): Promise<boolean> {
    const { baseline } = this.getState();
    return baseline ? this.#act(action, () => work(baseline.id)) : false;
  }

  async #act(action: RecipeAction, work: () => Promise<unknown>): Promise<boolean> {
    if (this.isBusy || !this.server.isCurrent()) return false;
    this.#set({ action });
    return this.#forCurrentAccount(work().then(() => true)).finally(() =>
      this.#set({ action: null }),
    );
  }

  /** What ends after a change of account ends silently. */
  async #forCurrentAccount(work: Promise<boolean>): Promise<boolean> {
    try {
      return (await work) && this.server.isCurrent();
    } catch (error) {
      if (this.server.isCurrent()) throw error;
      return false;
    }
  }
}
