/*
 * Merges the three tool groups into one map by name and derives the published definitions from it.
 * The dispatcher looks tools up in the same map, so a tool that is published can also be called.
 */
import type { AiToolDefinition } from '@shared/ai/records';
import { aiBrandText } from '@shared/ai/working-instructions';
import { z } from 'zod';
import { CONTEXT_TOOLS } from './context-tools';
import { PROPOSAL_TOOLS } from './proposal-tools';
import { READ_TOOLS } from './read-tools';
import type { Tool } from './tool';

export const TOOL_CATALOGUE: ReadonlyMap<string, Tool> = new Map(
  Object.entries({ ...CONTEXT_TOOLS, ...READ_TOOLS, ...PROPOSAL_TOOLS }),
);

/**
 * Only status is required, because data and error each appear in just one of the two outcomes.
 */
const OUTPUT_SCHEMA = {
  type: 'object',
  properties: { status: { type: 'string', enum: ['ok', 'error'] } },
  required: ['status'],
  additionalProperties: true,
};

export const aiToolDefinitions = (appName?: string): AiToolDefinition[] =>
  [...TOOL_CATALOGUE].map(([name, { title, description, schema, readOnly }]) => ({
    name,
    title: aiBrandText(title, appName),
    description: aiBrandText(description, appName),
    inputSchema: { ...z.toJSONSchema(schema, { io: 'input' }) },
    outputSchema: OUTPUT_SCHEMA,
    annotations: { readOnlyHint: readOnly, destructiveHint: false, openWorldHint: true },
  }));
