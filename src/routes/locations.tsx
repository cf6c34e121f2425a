export { LocationsScreen as default } from '@/places/home/locations-screen';
