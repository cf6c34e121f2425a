export { PlanScreen as default } from '@/plan/tab/plan-screen';
