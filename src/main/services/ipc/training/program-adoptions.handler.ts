/*
 * Lets pages read the program catalogue and calendar, and preview, adopt, retry or discard a
 * program. Adoptions are handled by programAdoptions, the calendar is read through mirrorReader,
 * and the catalogue is a constant. The handler itself only checks the shape of the arguments and
 * passes them on in order.
 */
import { programAdoptionInputSchema } from '@shared/programs/program-adoption';
import { PROGRAM_CATALOG } from '@shared/programs/program-catalog';
import { z } from 'zod';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { readProgramTargets } from '../../training/programs/adoption-scope';
import { programAdoptions } from '../../training/programs/program-adoption-service';
import { programCalendar } from '../../training/programs/program-calendar';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

const label = 'program';
/**
 * Null is a valid value, but the argument has to be given.
 */
const contract = z.string().nullable();
/**
 * Shared by preview and adopt, so whatever can be previewed also passes the check for adopting.
 */
const adoption = z.tuple([contract, programAdoptionInputSchema]);

export class ProgramAdoptionsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    programCatalog: { label, run: () => PROGRAM_CATALOG },
    programTargets: {
      label,
      args: z.tuple([z.string()]),
      run: ([clientId]) => readProgramTargets(clientId),
    },
    programCalendar: {
      label,
      args: z.tuple([contract, z.string()]),
      // The tuple is spread after the reader, so its order must stay that of programCalendar's
      // parameters.
      run: (args) => programCalendar(mirrorReader, ...args),
    },
    programAdoptions: {
      label,
      args: z.tuple([contract]),
      run: ([contractId]) => programAdoptions.list(contractId),
    },
    refreshProgramAdoptions: {
      label,
      args: z.tuple([contract]),
      run: ([contractId]) => programAdoptions.refresh(contractId),
    },
    previewProgram: { label, args: adoption, run: (args) => programAdoptions.preview(...args) },
    adoptProgram: { label, args: adoption, run: (args) => programAdoptions.adopt(...args) },
    retryProgramAdoption: {
      label,
      args: z.tuple([z.string()]),
      // Retry and discard take the id of an adoption, not a contract as list and refresh do.
      run: ([id]) => programAdoptions.retry(id),
    },
    discardProgramAdoption: {
      label,
      args: z.tuple([z.string()]),
      run: ([id]) => programAdoptions.discard(id),
    },
  };
}
