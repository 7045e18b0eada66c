import { useEffect } from 'react';
import { useStore } from 'zustand';

import { Row, Surface } from '../../workspace/screens/kit';
import { useDesk } from '../../workspace/screens/useDesk';

/** For which of their companies something waits, while somebody acts for themselves. */
export function Waiting() {
  const { workspace, companyId } = useDesk();
  const state = useStore(workspace.store);
  const isOneself = workspace.canSwitchIn(state) && !companyId;
  useEffect(() => {
    if (isOneself) void workspace.loadCompanies();
  }, [workspace, isOneself]);
  const waiting = (state.companies ?? []).filter((company) => company.waiting > 0);
  if (!isOneself || waiting.length === 0) return null;
  return (
    <Surface>
      {waiting.map((company, index) => (
        <Row
          key={company.id}
          icon="mail-unread-outline"
          tint="pending"
          divider={index > 0}
          title={company.name}
          detail={`${company.waiting === 1 ? '1 case waits' : `${company.waiting} cases wait`} · Act for it to answer`}
          onPress={() => workspace.select(company)}
        />
      ))}
    </Surface>
  );
}
