/* P6 calls the same things by codes in an XER file and by words in its web services. */

export const activityTypeNames: Record<string, string> = {
  TT_Task: 'Task Dependent',
  TT_Rsrc: 'Resource Dependent',
  TT_LOE: 'Level of Effort',
  TT_Mile: 'Start Milestone',
  TT_FinMile: 'Finish Milestone',
  TT_WBS: 'WBS Summary',
};

export const statusNames: Record<string, string> = {
  TK_NotStart: 'Not Started',
  TK_Active: 'In Progress',
  TK_Complete: 'Completed',
};

export const percentTypeNames: Record<string, string> = {
  CP_Phys: 'Physical',
  CP_Drtn: 'Duration',
  CP_Units: 'Units',
};

export const constraintNames: Record<string, string> = {
  CS_MSO: 'Start On',
  CS_MSOB: 'Start On or Before',
  CS_MSOA: 'Start On or After',
  CS_MEO: 'Finish On',
  CS_MEOB: 'Finish On or Before',
  CS_MEOA: 'Finish On or After',
  CS_MANDSTART: 'Mandatory Start',
  CS_MANDFIN: 'Mandatory Finish',
  CS_ALAP: 'As Late As Possible',
};

export const priorityNames: Record<string, string> = {
  PT_Top: 'Top',
  PT_High: 'High',
  PT_Normal: 'Normal',
  PT_Low: 'Low',
  PT_Lowest: 'Lowest',
};

export const linkTypeNames: Record<string, string> = {
  PR_FS: 'Finish to Start',
  PR_SS: 'Start to Start',
  PR_FF: 'Finish to Finish',
  PR_SF: 'Start to Finish',
};

export const calendarTypeNames: Record<string, string> = {
  CA_Base: 'Global',
  CA_Rsrc: 'Resource',
  CA_Project: 'Project',
};

export const resourceTypeNames: Record<string, string> = {
  RT_Labor: 'Labor',
  RT_Equip: 'Nonlabor',
  RT_Mat: 'Material',
};
