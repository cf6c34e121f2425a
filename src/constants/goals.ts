/** English names of the reading focuses, which are stored by their Chinese texts. */
export const GOAL_PRESET_EN: Record<string, string> = {
  识字与词汇积累: 'Vocabulary & literacy',
  情绪管理: 'Managing emotions',
  科学探索兴趣: 'Curiosity about science',
  数学思维: 'Math thinking',
  生活好习惯: 'Everyday habits',
  艺术审美: 'Art & beauty',
  专注力培养: 'Focus & attention',
  睡前安抚: 'Calm bedtime',
};

/** The focuses offered for a plan whose books are read together with the child. */
export const GOAL_PRESETS = Object.keys(GOAL_PRESET_EN);

/** A focus that isn't offered. The plan page removes it from the children who still have it. */
export const SCHOOL_GOAL_LEGACY_LIST = '读完学校书单';

/** The focuses offered for a school child's plan and on a child's own device. */
export const SCHOOL_GOAL_PRESETS = ['追完一个系列', '试试新题材', '挑战一点难度', '每天都读一点'];

export const SCHOOL_GOAL_PRESET_EN: Record<string, string> = {
  追完一个系列: 'Finish a series',
  试试新题材: 'Try new kinds of books',
  挑战一点难度: 'A bit more challenge',
  每天都读一点: 'Read a little every day',
  [SCHOOL_GOAL_LEGACY_LIST]: 'Finish the school list',
};
