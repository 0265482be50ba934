import { describe, expect, it } from 'vitest';
import { mostPermissiveRole, PermissionChecker } from './permission-checker';
import { PERMISSIONS } from './schema/permissions';

describe('rights', () => {
  // The last rows ask for names that are no key of the matrix: 'read' is not a permission,
  // although a trainer may 'view' notes, and 'constructor' is a name that plain objects inherit.
  it.each([
    ['trigger_client_overrides', ['manager'], 'delete', true],
    ['trigger_client_overrides', ['trainer'], 'view', true],
    ['trigger_client_overrides', ['trainer'], 'edit', false],
    ['trigger_client_overrides', ['client'], 'view', false],
    ['custom_field_definitions', ['trainer'], 'create', false],
    ['task_templates', ['trainer'], 'create', false],
    ['client_contracts', ['trainer'], 'edit', false],
    ['client_trainer_assignments', ['trainer'], 'create', false],
    ['client_trainer_assignments', ['trainer', 'owner'], 'create', true],
    ['client_trainer_assignments', ['manager'], 'create', true],
    ['manager_trainer_assignments', ['admin'], 'create', true],
    ['manager_trainer_assignments', ['manager'], 'create', false],
    ['client_notes', ['trainer'], 'read', false],
    ['client_notes', ['constructor'], 'view', false],
    ['constructor', ['owner'], 'view', false],
  ])('%s for %j: %s is %s', (table, roles, permission, allowed) => {
    expect(PermissionChecker.hasPermissionMultiRole(table, roles, permission)).toBe(allowed);
  });

  // No roles at all count as 'client', and so does 'personal_pro', which ranks below it.
  it.each([
    [[], 'client'],
    [['personal_pro'], 'client'],
    [['client', 'trainer'], 'trainer'],
    [['trainer', 'quorvandel_admin', 'owner'], 'quorvandel_admin'],
  ])('evaluates %j as %s', (roles, judged) => {
    expect(mostPermissiveRole(roles)).toBe(judged);
  });
});

describe('columns that nobody may see', () => {
  it('are removed from a copy; rows without any are returned as they are', () => {
    const profile = { id: 'p', password_hash: 'secret', email: 'a@b.example' };
    expect(PermissionChecker.filterRestrictedColumns('profiles', 'owner', profile)).toEqual({
      id: 'p',
      email: 'a@b.example',
    });
    // The caller's object must keep its column, since only the copy loses it.
    expect(profile).toHaveProperty('password_hash');
    const note = { id: 'n' };
    // `toBe` compares identity, so a needless copy would fail here.
    expect(PermissionChecker.filterRestrictedColumns('client_notes', 'owner', note)).toBe(note);
  });
});

describe('row filters', () => {
  it('narrow what a trainer reads, and further what they may change', () => {
    expect(PermissionChecker.getRowFilter('client_notes', 'trainer')).toBe(
      'user_id = $user_id OR user_id IN clients($user_id)',
    );
    expect(PermissionChecker.getRowFilter('client_notes', 'owner')).toBeUndefined();
    // A trainer's notes have no narrower write filter, so the read filter applies.
    expect(PermissionChecker.getWriteRowFilter('client_notes', 'trainer')).toBe(
      PERMISSIONS.client_notes?.trainer?.rowFilter,
    );
    expect(PermissionChecker.getWriteRowFilter('task_generators', 'trainer')).toBe(
      'creator_id = $user_id',
    );
  });
});
