/** Reads the `data` column of a company's nutrition template. */
import { asRecord } from '../core/guards';
import { jsonList, jsonRecord } from '../core/json-column';
import { containerToMacros, type MacroTargets } from './macro-targets';

export const readTemplateMacros = (data: unknown): MacroTargets =>
  containerToMacros(asRecord(jsonRecord(data).macros));

/** The meals as stored, in the current or the older shape. */
export const readTemplateMeals = (data: unknown): readonly unknown[] =>
  jsonList(jsonRecord(data).meals);
