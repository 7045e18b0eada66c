import { frame } from '../../../workspace/frame';
import { useSlice } from '../../../workspace/screens/useWorkspace';
import { clientBook } from '../../book/clientBook';
import { isLinkedBusiness } from '../../book/people';
import { ClientDetail } from './ClientDetail';
import { ColleagueDetail } from './ColleagueDetail';

/** One person of the client book, as the book has them now. */
export function PersonDetail() {
  const opened = useSlice(frame, (now) => now.clientDetail);
  const current = useSlice(clientBook, ({ clients }) =>
    clients.find(({ id }) => id === opened?.id),
  );
  if (!opened) return null;
  if (isLinkedBusiness(opened)) return <ColleagueDetail colleague={opened} />;
  const client = current ?? opened;
  return <ClientDetail key={client.id} client={client} />;
}
