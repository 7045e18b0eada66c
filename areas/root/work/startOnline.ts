import { online } from '@/areas/account/session/online';

// In a module of its own, which runs once: in browsers two pages need it.
online.start();
