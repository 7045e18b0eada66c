import { FeatureScreen } from '@/navigation/feature/FeatureScreen';
import { useAppStore } from '@/store/appStore';
import { EmptyState } from '@/ui/EmptyState';

/** All that the feature Kelbo shows. */
export function KelboFeatureRoot() {
  const name = useAppStore(({ user }) => user?.name);
  return (
    <FeatureScreen serviceName="Kelbo">
      <EmptyState
        icon="diamond-outline"
        title={name ? `Welcome to Kelbo, ${name}` : 'Welcome to Kelbo'}
        note="Businesses and clients come with a later version."
      />
    </FeatureScreen>
  );
}
