/*
 * Gives pages the program studio: a library of programs, their assignment to contracts, commands
 * that are still pending, and local drafts. Each request names a scope, from which the library or
 * assignment service is obtained anew, so the handler keeps no state between calls. The tuples
 * check the shape of the arguments, with the input schemas taken from the shared studio protocol.
 * Drafts go to functions of their own and not through the library.
 */
import { STUDIO_INPUTS as inputs, type StudioScope } from '@shared/programs/studio-protocol';
import { studioSourceSchema } from '@shared/programs/studio-source';
import { z } from 'zod';
import { studioCommands } from '../../training/programs/studio-commands';
import {
  listDrafts,
  localInstanceDraft,
  resolveLocalDraft,
  saveLocal,
  saveLocalInstance,
} from '../../training/programs/studio-drafts';
import { studioAssignments, studioLibrary } from '../../training/programs/studio-routes';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

const label = 'program-studio';

/** The services refuse an unknown scope themselves, with a code of its own. */
const scope = z.custom<StudioScope>((value) => typeof value === 'string');
/**
 * Null is accepted, so a request can be made without a contract, but the argument itself cannot be
 * left out.
 */
const contract = z.string().nullable();
const id = z.string();
/**
 * Goes along when a local draft is saved or resolved and tells for whom. companyId may be null but
 * must be present, and further keys are refused.
 */
const editor = z.strictObject({ actorId: z.string(), companyId: z.string().nullable() });

export class ProgramStudioIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    programStudioList: {
      label,
      args: z.tuple([scope]),
      // Inside run, scope is the checked value from the page and hides the schema of the same
      // name.
      run: ([scope]) => studioLibrary(scope).list(),
    },
    programStudioSave: {
      label,
      args: z.tuple([scope, inputs.save]),
      // Two steps: the scope picks the library, and the input alone goes to its method.
      run: ([scope, input]) => studioLibrary(scope).save(input),
    },
    programStudioPublishTemplate: {
      label,
      args: z.tuple([scope, inputs.templateAction]),
      run: ([scope, input]) => studioLibrary(scope).publishTemplate(input),
    },
    programStudioArchiveTemplate: {
      label,
      args: z.tuple([scope, inputs.templateAction]),
      run: ([scope, input]) => studioLibrary(scope).archiveTemplate(input),
    },
    programStudioSimulate: {
      label,
      args: z.tuple([scope, inputs.simulate]),
      run: ([scope, input]) => studioLibrary(scope).simulate(input),
    },

    programStudioInstances: {
      label,
      args: z.tuple([scope, contract]),
      // Scope and contract together pick the assignments; the requests below that also carry an
      // input take the tuple apart instead, as the input belongs to the method.
      run: (args) => studioAssignments(...args).instances(),
    },
    programStudioAssign: {
      label,
      args: z.tuple([scope, contract, inputs.assign]),
      run: ([scope, contract, input]) => studioAssignments(scope, contract).assign(input),
    },
    programStudioUpdateInstance: {
      label,
      args: z.tuple([scope, contract, inputs.updateInstance]),
      run: ([scope, contract, input]) => studioAssignments(scope, contract).updateInstance(input),
    },
    programStudioPreviewInstance: {
      label,
      args: z.tuple([scope, contract, inputs.previewInstance]),
      run: ([scope, contract, input]) => studioAssignments(scope, contract).previewInstance(input),
    },
    programStudioPublishInstance: {
      label,
      args: z.tuple([scope, contract, inputs.publishInstance]),
      run: ([scope, contract, input]) => studioAssignments(scope, contract).publishInstance(input),
    },
    programStudioDecisions: {
      label,
      args: z.tuple([scope, contract, id]),
      // The third argument is the id of an instance, whose decisions are read, and not the id of a
      // decision.
      run: ([scope, contract, instanceId]) =>
        studioAssignments(scope, contract).decisions(instanceId),
    },
    programStudioReviewDecision: {
      label,
      args: z.tuple([scope, contract, inputs.reviewDecision]),
      run: ([scope, contract, input]) => studioAssignments(scope, contract).reviewDecision(input),
    },

    programStudioPending: {
      label,
      args: z.tuple([scope]),
      // Pending commands are asked for by scope alone, so they are not narrowed to one contract.
      run: ([scope]) => studioCommands.pending(scope),
    },
    programStudioRetry: {
      label,
      args: z.tuple([scope, id]),
      // Needs the scope besides the command's id, in the order in which retry takes them.
      run: (args) => studioCommands.retry(...args),
    },

    programStudioDrafts: { label, args: z.tuple([scope]), run: ([scope]) => listDrafts(scope) },
    programStudioSaveLocal: {
      label,
      args: z.tuple([scope, inputs.saveLocal, editor]),
      // The checked tuple is spread into the call, so changing its order here means changing
      // saveLocal's parameters too.
      run: (args) => saveLocal(...args),
    },
    programStudioResolveLocalDraft: {
      label,
      args: z.tuple([scope, id, studioSourceSchema, editor]),
      // The source is checked with the full schema, since it comes from the page as the content
      // the draft is resolved to.
      run: (args) => resolveLocalDraft(...args),
    },
    programStudioLocalInstanceDraft: {
      label,
      args: z.tuple([scope, contract, id]),
      // Reading a draft needs no editor; saving one below does.
      run: (args) => localInstanceDraft(...args),
    },
    programStudioSaveLocalInstance: {
      label,
      args: z.tuple([scope, contract, inputs.saveLocalInstance, editor]),
      run: (args) => saveLocalInstance(...args),
    },
  };
}
