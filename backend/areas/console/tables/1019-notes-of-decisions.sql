-- Each entry of the audit looks for the note that it replaces.
create index admin_audit_logs_notes on admin_audit_logs ("targetId") where metadata ? 'isNote';
