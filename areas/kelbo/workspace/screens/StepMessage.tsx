import { useContext, useEffect, useRef } from 'react';
import { View } from 'react-native';

import { Banner } from '@/ui/Banner';
import { ShowPart } from '@/ui/ShowPart';

interface StepMessageProps {
  message: string;
  kind?: 'info' | 'success' | 'warning' | 'error';
}

/** What has come of a step. The button for it may be too far away for anybody to see this. */
export function StepMessage({ message, kind = 'info' }: StepMessageProps) {
  const showPart = useContext(ShowPart);
  const line = useRef<View>(null);
  useEffect(() => {
    if (message && line.current) showPart(line.current);
  }, [message, showPart]);
  return (
    message !== '' && (
      <View ref={line} collapsable={false}>
        <Banner kind={kind} message={message} />
      </View>
    )
  );
}
