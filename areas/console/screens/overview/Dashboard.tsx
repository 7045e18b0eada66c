import { financialAudits, verificationAudits } from '../../audit/auditLog';
import { pendingLogins } from '../../logins/loginRequests';
import { Block } from '../pieces/Block';
import { Figures } from '../pieces/Figures';
import { useRows } from '../useConsole';

export function Dashboard() {
  const audits = useRows(financialAudits).length + useRows(verificationAudits).length;
  return (
    <Block title="COMMAND CENTER DASHBOARD">
      <Figures
        figures={[
          { label: 'Login Requests', value: useRows(pendingLogins).length, icon: 'key-outline' },
          { label: 'Audit Events', value: audits, icon: 'reader-outline' },
        ]}
      />
    </Block>
  );
}
