/**
 * Defines the staff roles and, in separate tables, what each may see, decide and is told about.
 * The ids in this list are the source of `AdminRole`, against which the compiler checks the tables
 * below. The two desk tables go from a task to its roles, while the permission map goes from a
 * role to its permissions. None is derived from another, so a changed right may need an edit in
 * more than one of them, and in the server's tables as well.
 */
export const ADMIN_ROLES = [
  { id: 'super_admin', title: 'Super Admin', risk: 'critical' },
  { id: 'finance_admin', title: 'Finance Admin', risk: 'high' },
  { id: 'verification_admin', title: 'Verification Admin', risk: 'high' },
  { id: 'service_admin', title: 'Service Admin', risk: 'medium' },
  { id: 'support_admin', title: 'Support Admin', risk: 'medium' },
  { id: 'customer_care_manager', title: 'Customer Care Manager', risk: 'medium' },
  { id: 'customer_care_agent', title: 'Customer Care Agent', risk: 'low' },
  { id: 'auditor', title: 'Auditor', risk: 'high' },
] as const;

/**
 * Taken from the literal ids, which `as const` preserves; without it this would be plain `string`
 * and misspelt roles would compile. A new role must get an entry in `ROLE_PERMISSION_MAP` before
 * the code compiles again. The desk tables give no such warning: a role they don't name is simply
 * left out, as "service_admin" is now.
 */
export type AdminRole = (typeof ADMIN_ROLES)[number]['id'];

/** Who sees what on the staff's desk; the rest is open to all staff. The server's tables enforce it. */
export const deskReaders = {
  withdrawals: ['super_admin', 'finance_admin'],
  verifications: ['super_admin', 'verification_admin'],
  financialTrail: ['super_admin', 'finance_admin', 'verification_admin', 'auditor'],
  verificationTrail: ['super_admin', 'verification_admin', 'auditor'],
  auditLog: ['super_admin', 'verification_admin', 'auditor'],
  people: [
    'super_admin',
    'verification_admin',
    'support_admin',
    'customer_care_manager',
    'customer_care_agent',
  ],
} as const satisfies Record<string, readonly AdminRole[]>;

/** Who sets and decides what, where it isn't everybody who sees it. The server's tables enforce it, too. */
export const deskDeciders = {
  finance: ['super_admin', 'finance_admin'],
  catalogs: ['super_admin'],
  devices: ['super_admin', 'support_admin'],
  /** The devices of others on the staff. */
  staffDevices: ['super_admin'],
  promotions: ['super_admin'],
  workflows: ['super_admin'],
  cases: ['super_admin', 'support_admin'],
  notices: ['super_admin'],
  exports: ['super_admin', 'verification_admin', 'auditor'],
  retention: ['super_admin'],
} as const satisfies Record<string, readonly AdminRole[]>;

/** What the console tells staff about their rights. The rules of the server's tables enforce them. */
export const ROLE_PERMISSION_MAP: Readonly<Record<AdminRole, readonly string[]>> = {
  super_admin: [
    'view_command_center',
    'view_reports',
    'view_audit_logs',
    'view_sensitive_user_intelligence',
    'manage_admin_staff',
    'manage_admin_roles',
    'manage_admin_security',
  ],
  finance_admin: [
    'view_command_center',
    'view_cofra',
    'view_withdrawals',
    'review_withdrawals',
    'approve_payouts',
    'reject_payouts',
    'hold_payouts',
    'process_settlements',
    'view_reports',
  ],
  verification_admin: [
    'view_command_center',
    'view_verifications',
    'verify_personal_accounts',
    'verify_businesses',
    'verify_owner_businesses',
    'view_audit_logs',
  ],
  service_admin: ['view_command_center', 'view_services', 'manage_service_modules', 'view_reports'],
  support_admin: [
    'view_command_center',
    'view_support',
    'manage_support_cases',
    'escalate_support_cases',
    'view_reports',
  ],
  customer_care_manager: [
    'view_command_center',
    'view_customer_care',
    'handle_customer_care',
    'manage_customer_care_agents',
    'escalate_support_cases',
  ],
  customer_care_agent: ['view_command_center', 'view_customer_care', 'handle_customer_care'],
  auditor: ['view_command_center', 'view_reports', 'view_audit_logs'],
};
