export { MemberScreen as default } from '@/family/member/member-screen';
