export { default as HERO_BG } from '../../assets/images/milestones/milestone-hero-bg.webp';
export { default as WELCOME_BACK } from '../../assets/images/milestones/milestone-welcome-back.webp';
