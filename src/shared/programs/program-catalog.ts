/*
 * Holds the ready-made programs and finds one by id and exact content version, so an outdated or
 * unknown version gives undefined rather than the program's present content.
 */
import { halfMarathon } from './catalog/half-marathon';
import { strengthFoundation } from './catalog/strength-foundation';
import type { ProgramCatalogEntry, ProgramTemplate } from './program-template';

/** The ready-made programs that a trainer can adopt. */
export const PROGRAM_CATALOG: readonly ProgramCatalogEntry[] = [
  { template: strengthFoundation },
  { template: halfMarathon },
];

export const findProgramTemplate = (id: string, version: number): ProgramTemplate | undefined =>
  PROGRAM_CATALOG.find(({ template }) => template.id === id && template.content_version === version)
    ?.template;
