export { PlanScreen as default } from '@/plan/screen/plan-screen';
