import { useList } from '@/store/useList';
import { useIsSeen } from '@/ui/IsShown';
import { listNativeStaffInvitationMessages } from '../../staff/staffSecurity';

/** The office's messages to this person, loaded anew whenever the screen is seen again. */
export const useStaffMessages = () =>
  useList(
    { failure: "The messages can't be loaded.", load: listNativeStaffInvitationMessages },
    useIsSeen(),
  );
