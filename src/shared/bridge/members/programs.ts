import { request } from '../member';

type ContractId = string | null;

/** Adopting catalogue programs. */
export const programMembers = {
  programCatalog: request<[], unknown>('programs:catalog'),
  programTargets: request<[clientId: string], readonly unknown[]>('programs:targets'),
  programAdoptions: request<[contractId: ContractId], readonly unknown[]>('programs:list'),
  refreshProgramAdoptions: request<[contractId: ContractId], readonly unknown[]>(
    'programs:refresh',
  ),
  previewProgram: request<[contractId: ContractId, input: unknown], unknown>('programs:preview'),
  adoptProgram: request<[contractId: ContractId, input: unknown], unknown>('programs:adopt'),
  retryProgramAdoption: request<[recordId: string]>('programs:retry'),
};
