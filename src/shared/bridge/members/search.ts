/*
 * Reports searches and the clicks on their results for analysis.
 */
import { request } from '../member';

/**
 * Both reports repeat this context, as no search id links a click to its search; fill it in alike
 * for both.
 */
interface SearchContext {
  readonly query: string;
  readonly domain: string;
  readonly surface: string;
  readonly trigger?: string;
}

export interface SearchReport extends SearchContext {
  readonly resultCount: number;
}

export interface SearchClickReport extends SearchContext {
  readonly entityKind: string;
  readonly entityId: string;
  readonly source?: string;
  readonly rank?: number;
}

export const searchMembers = {
  reportSearch: request<[report: SearchReport]>('search-analytics:search'),
  reportSearchClick: request<[report: SearchClickReport]>('search-analytics:click'),
};
