/*
 * Finds the supervision assignments that no longer hold when somebody's role in a company ends. It
 * reads the roles of the whole company once, then drops those assignments of the user whose
 * manager may not supervise the trainer by these roles.
 */
import { canSupervise, rolesByUser } from '@shared/people/supervision';
import { rulesOf } from './edit-rules';

export const userCompanyRoles = rulesOf<'user_company_roles'>({
  /** Equals don't supervise each other: neither a new manager's former one nor a new trainer's team. */
  ended({ user_id, company_id }, { reader }) {
    const roles = rolesByUser(reader.rows('user_company_roles', { where: { company_id } }));
    // Somebody without a role, or an assignment without an id on one side, counts as having no
    // roles.
    const rolesOf = (id: string | null | undefined) => roles.get(id ?? '') ?? [];
    // The user may be the manager in one assignment and the trainer in another, so both columns
    // are searched.
    const supervisions = (['manager_id', 'trainer_id'] as const).flatMap((side) =>
      reader.rows('manager_trainer_assignments', { where: { company_id, [side]: user_id } }),
    );
    return {
      table: 'manager_trainer_assignments',
      rows: supervisions.filter(
        ({ manager_id, trainer_id }) => !canSupervise(rolesOf(manager_id), rolesOf(trainer_id)),
      ),
    };
  },
});
