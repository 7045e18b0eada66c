/*
 * Loads the office's messages while the screen is seen and hands them to a render function, along
 * with a way to load them again. Until there are messages, it shows that they are loading or that
 * loading has failed.
 */
import { useRouter } from 'expo-router';
import { type ReactNode, useEffect, useState } from 'react';

import type { StaffInvitationMessage } from '@/contract/staffSecurity';
import { useIsSeen } from '@/navigation/IsShown';
import { ErrorState } from '@/ui/ErrorState';
import { LoadingState } from '@/ui/LoadingState';
import { listNativeStaffInvitationMessages } from '../../staff/staffSecurity';

/** Back, or Home if a notification has opened the app here. */
export function useLeave(): () => void {
  const router = useRouter();
  return () => (router.canGoBack() ? router.back() : router.replace('/'));
}

interface MessagesProps {
  children: (messages: StaffInvitationMessage[], reload: () => void) => ReactNode;
}

/** The office's messages to this person, loaded anew whenever the screen is seen again. */
export function Messages({ children }: MessagesProps) {
  const isSeen = useIsSeen();
  const [attempt, setAttempt] = useState(0);
  const [messages, setMessages] = useState<StaffInvitationMessage[]>();
  const [hasFailed, setFailed] = useState(false);
  useEffect(() => {
    if (!isSeen) return undefined;
    // The cleanup clears this when the screen is left or another attempt starts, so a late answer
    // can't overwrite a newer one.
    let isCurrent = true;
    listNativeStaffInvitationMessages().then(
      (found) => {
        if (isCurrent) setMessages(found);
      },
      () => {
        if (isCurrent) setFailed(true);
      },
    );
    return () => {
      isCurrent = false;
    };
  }, [isSeen, attempt]);
  // The new attempt number is what makes the effect run again.
  const reload = () => {
    setFailed(false);
    setAttempt(attempt + 1);
  };
  // Messages come first: once loaded, they stay on screen during a reload, and even if it fails.
  if (messages) return children(messages, reload);
  if (hasFailed) return <ErrorState title="The messages can't be loaded." onRetry={reload} />;
  return <LoadingState />;
}
