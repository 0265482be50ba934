/*
 * Lets the custom fields of one client be edited, through the general field editor.
 */
import type { PanelProps } from '@/features/contribution';
import { CustomFieldEditor } from '@/features/tasks/components/custom-field-editor';

export const ClientProfileDataPanel = ({ clientId }: PanelProps) => (
  <CustomFieldEditor entityType="client" entityId={clientId} />
);
