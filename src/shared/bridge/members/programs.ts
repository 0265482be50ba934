/*
 * Lets a page adopt a catalogue program for a contract and follow the adoption afterwards.
 * Catalogue and targets come first, then `previewProgram` and `adoptProgram`, which take the same
 * arguments, so the input that was previewed can be adopted unchanged. Retrying and discarding go
 * by the id of the adoption record, not of the program. `onProgramsChanged` declares no payload,
 * so a listener has to read the records again.
 */
import type {
  ProgramAdoptionInput,
  ProgramAdoptionRecord,
  ProgramTarget,
} from '../../programs/program-adoption';
import type { ProgramCalendar } from '../../programs/program-calendar';
import type { ProgramInstance } from '../../programs/program-snapshot';
import type { ProgramCatalogEntry } from '../../programs/program-template';
import { event, request } from '../member';

/** Null for the programs of a user without a company. */
type ContractId = string | null;
/**
 * Listing and refreshing give the same shape, so either result can replace the list a page holds.
 */
type Records = readonly ProgramAdoptionRecord[];

/** Adopting catalogue programs, and where a client's calendar has one of the studio. */
export const programMembers = {
  programCatalog: request<[], readonly ProgramCatalogEntry[]>('programs:catalog'),
  programTargets: request<[clientId: string], readonly ProgramTarget[]>('programs:targets'),
  programCalendar: request<[contractId: ContractId, programId: string], ProgramCalendar | null>(
    'programs:calendar',
  ),
  programAdoptions: request<[contractId: ContractId], Records>('programs:list'),
  refreshProgramAdoptions: request<[contractId: ContractId], Records>('programs:refresh'),
  previewProgram: request<[contractId: ContractId, input: ProgramAdoptionInput], ProgramInstance>(
    'programs:preview',
  ),
  adoptProgram: request<
    [contractId: ContractId, input: ProgramAdoptionInput],
    ProgramAdoptionRecord
  >('programs:adopt'),
  retryProgramAdoption: request<[recordId: string]>('programs:retry'),
  discardProgramAdoption: request<[recordId: string]>('programs:discard'),
  onProgramsChanged: event('sync:programs:changed'),
};
