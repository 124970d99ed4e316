import { fixedChoices, type Party, type ReportSubject } from '@/common/reports/exceptionReport'
import type { PipeTask, PumpTask } from '@/store/records/siteTask'

const handle = ['取消任务单', '暂停供应', '恢复供应', '其他方案']
const handleTime = ['半小时内', '1小时内', '1小时以上']

export function pumpTaskReport({ taskID, pumpTaskID, pumpTaskNo }: PumpTask): ReportSubject {
  return {
    group: 'pumptask',
    about: { taskID, subtaskType: 'ptmst_pump', subtaskID: pumpTaskID, subtaskNo: pumpTaskNo },
    ...siteProblems('工地未准备好', '工地停工', '堵管了', '炸管了', '泵车移位'),
  }
}

export function pipeTaskReport({ taskID, taskNo, projectName, pipeTaskID, pipeTaskNo }: PipeTask): ReportSubject {
  return {
    group: 'pipetask',
    about: { taskID, taskNo, projectName, subtaskType: 'ptmst_pipe', subtaskID: pipeTaskID, subtaskNo: pipeTaskNo },
    ...siteProblems('工地未准备好', '工地停工', '管子不够', '转角不够', '堵管了', '炸管了'),
  }
}

function siteProblems(...problems: string[]): ReturnType<typeof fixedChoices> {
  const exception = Object.fromEntries(problems.map((problem): [string, Party] => [problem, '施工方']))
  return fixedChoices({ exception, handle, handleTime })
}
